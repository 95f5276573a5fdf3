import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { useActions, useApp } from '../../app';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { SECTIONS, sectionAt } from './sections';
import './settings.css';

export function Settings() {
  const pages = useApp((app) => app.pages);
  const asked = useApp((app) => app.settingsSection);
  const { setSettingsSection } = useActions();
  const [picked, setPicked] = useState(SECTIONS[0]);

  const shown = SECTIONS.filter(({ isShown }) => !isShown || isShown(pages));
  // Another page can ask for a section, also while this one is open; that counts once.
  const wanted = asked > 0 ? sectionAt(asked) : undefined;
  const section = shown.find((one) => one === (wanted ?? picked)) ?? SECTIONS[0];
  if (wanted && section !== picked) setPicked(section);
  useEffect(() => {
    if (asked > 0) setSettingsSection(0);
  }, [asked, setSettingsSection]);

  const { key, Body } = section;
  const body = useRef<HTMLDivElement>(null);
  // Each section begins at its top.
  useLayoutEffect(() => {
    body.current?.closest('.page')?.scrollTo(0, 0);
  }, [key]);
  return (
    <Page title="设置" note="修改即时生效并持久化" layout="wide">
      <div className="settings">
        <Tabs
          isColumn
          label="设置分区"
          items={shown}
          active={key}
          onPick={(next) => setPicked(shown.find((one) => one.key === next) ?? section)}
        />
        <div
          ref={body}
          key={key}
          className="settings-body"
          role="tabpanel"
          aria-label={section.label}
        >
          <Body />
        </div>
      </div>
    </Page>
  );
}
