/*
 * Opens the charts of a saved person, either at once or after a menu has asked which ones. Both
 * ways first check for a birth date, so a person without one leads to a message instead of a chart
 * or menu. The position of the menu and its person share one state value, which also decides
 * whether the menu exists. A pick in the menu and a direct opening end in the same function.
 */
import type { PersonRow } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { type Shushu, useActions, useApp, useReadApp } from '../../app';
import { birthOfRow } from '../../birth/personInput';
import type { PersonInput } from '../../birth/types';
import { useDialog } from '../../ui/DialogProvider';
import { ChartOpenMenu } from './ChartOpenMenu';
import { noBirthText } from './noBirthText';
import { type ChartOpenChoice, choiceOptions, effectiveOpenChoice } from './openChoice';
import { useOpenCharts } from './useOpenCharts';

/** A saved person whose charts can be opened. */
export interface ArchiveOpenTarget {
  name: string;
  uid: string;
  /** Undefined if the birth date is incomplete. */
  person: PersonInput | undefined;
}

/**
 * Lets the menu state and the opening code rely on a birth date without checking again.
 */
type Openable = ArchiveOpenTarget & { person: PersonInput };

/**
 * A missing name becomes an empty one here, and noBirthText then shows its own substitute.
 */
export const openTargetOf = (row: PersonRow): ArchiveOpenTarget => ({
  name: (row.name ?? '').trim(),
  uid: row.uid,
  person: birthOfRow(row),
});

interface ArchiveOpenOptions {
  /** Shows the chart page afterwards. */
  navigate?: boolean;
  /** The charts that open on this page, whatever the default setting is. */
  forcedChoice?: ChartOpenChoice;
}

/** The position of the menu. Pointer events have these fields. */
type At = { clientX: number; clientY: number };

interface ArchiveOpen {
  openDefault: (target: ArchiveOpenTarget) => void;
  openChooser: (at: At, target: ArchiveOpenTarget) => void;
  /** The menu while it is open. The caller has to render it. */
  chooser: ReactNode;
}

export function useArchiveOpen({ navigate, forcedChoice }: ArchiveOpenOptions = {}): ArchiveOpen {
  const openCharts = useOpenCharts();
  const { setPage } = useActions();
  const readApp = useReadApp();
  const { alert } = useDialog();
  const [asked, setAsked] = useState<{ at: At; target: Openable } | null>(null);

  // The tabs are added before the page changes. Without `navigate` the user stays on the current
  // page.
  const open = (target: Openable, choice: ChartOpenChoice) => {
    openCharts(target, choice);
    if (navigate) setPage('chart');
  };
  // Builds the target anew from the checked `person`, because testing a property does not narrow
  // the type of the whole object.
  const withBirth = ({ person, ...target }: ArchiveOpenTarget, run: (target: Openable) => void) => {
    if (person) run({ ...target, person });
    else void alert(noBirthText(target.name));
  };
  return {
    openDefault: (asked) =>
      withBirth(asked, (target) =>
        open(target, effectiveOpenChoice(readApp().settings, forcedChoice)),
      ),
    // Keeps just the two coordinates, so the state does not hold on to a whole pointer event.
    openChooser: ({ clientX, clientY }, asked) =>
      withBirth(asked, (target) => setAsked({ at: { clientX, clientY }, target })),
    chooser: asked && (
      <Chooser
        at={asked.at}
        uid={asked.target.uid}
        forcedChoice={forcedChoice}
        onClose={() => setAsked(null)}
        onPick={(choice) => open(asked.target, choice)}
      />
    ),
  };
}

interface ChooserProps {
  at: At;
  uid: string;
  forcedChoice?: ChartOpenChoice;
  onPick: (choice: ChartOpenChoice) => void;
  onClose: () => void;
}

function Chooser({ at, uid, forcedChoice, onPick, onClose }: ChooserProps) {
  const settings = useApp((app) => app.settings);
  const tabs = useApp((app) => app.tabs);
  // Tabs of temporary charts have no uid and so never match. Duplicates would do no harm, since
  // the menu only asks whether a system is included.
  const alreadyOpen: Shushu[] = tabs.filter((tab) => tab.uid === uid).map(({ shushu }) => shushu);
  // Follows the same rule as effectiveOpenChoice. If 'ziwei' is forced but the navigation list is
  // 'char8', the menu gets no default from here and marks the one from the settings.
  const isAllowed = forcedChoice !== undefined && choiceOptions(settings).includes(forcedChoice);
  return (
    <ChartOpenMenu
      x={at.clientX}
      y={at.clientY}
      settings={settings}
      defaultChoice={isAllowed ? forcedChoice : undefined}
      alreadyOpen={alreadyOpen}
      onPick={onPick}
      onClose={onClose}
    />
  );
}
