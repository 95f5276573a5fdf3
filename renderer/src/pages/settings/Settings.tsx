/*
 * Shows the settings sections as a column of tabs beside the body of the current one. The section
 * is the user's own pick unless the app state holds a request, which wins, is copied into the pick
 * and is then cleared.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useActions, useApp } from '../../app';
import type { SettingsSection } from '../../settings/sections';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { ALL_SECTIONS, sectionAt } from './sections';
import './settings.css';

export function Settings() {
  const asked = useApp((app) => app.settingsSection);
  const { setSettingsSection } = useActions();
  const [picked, setPicked] = useState<SettingsSection>('general');

  // Another page can ask for a section, even while this page is open. Each request is used once.
  const wanted = asked > 0 ? sectionAt(asked) : undefined;
  // The first section stands in if no section has the key.
  const { key, label, Body } =
    ALL_SECTIONS.find((section) => section.key === (wanted ?? picked)) ?? ALL_SECTIONS[0]!;
  // Must happen before the effect below clears the request, or the page would fall back to the
  // former pick. The comparison keeps this from rendering endlessly.
  if (wanted && key !== picked) setPicked(key);
  // Zero means no request. Clearing it gives the tabs back to the user, and lets the same section
  // be requested again later.
  useEffect(() => {
    if (asked > 0) setSettingsSection(0);
  }, [asked, setSettingsSection]);

  const body = useRef<HTMLDivElement>(null);
  // Each section starts at its top.
  useLayoutEffect(() => {
    // The scrolling element lies outside this component, so it keeps its position when the body is
    // replaced. A layout effect resets it before the browser paints.
    body.current?.closest('.page-body')?.scrollTo(0, 0);
  }, [key]);
  return (
    <Page title="设置" note="修改即时生效并持久化" layout="wide">
      <div className="settings">
        <Tabs isColumn label="设置分区" items={ALL_SECTIONS} active={key} onPick={setPicked} />
        <div ref={body} key={key} className="settings-body" role="tabpanel" aria-label={label}>
          <Body />
        </div>
      </div>
    </Page>
  );
}
