import { useState } from 'react';
import { type AppState, useActions, useApp } from '../../app';
import { readSetting } from '../../settings/table';

const isStudyPanelOpen = ({ page, rightDock, settings }: AppState) =>
  page === 'chart' && rightDock === 'study' && readSetting(settings, 'mingpan.study.showStudy');

/**
 * Whether the sidebar is narrow. It makes room when the study panel opens, until the user widens it
 * again.
 */
export function useRail(): [rail: boolean, setRail: (rail: boolean) => void] {
  const collapsed = useApp((app) => app.sidebarCollapsed);
  const studyPanel = useApp(isStudyPanelOpen);
  const { setSidebarCollapsed } = useActions();
  const [yielding, setYielding] = useState(false);
  // A panel that was left open makes room for itself at the next start, too.
  const [before, setBefore] = useState(false);
  if (before !== studyPanel) {
    setBefore(studyPanel);
    setYielding(studyPanel);
  }
  const setRail = (rail: boolean) => {
    setYielding(false);
    setSidebarCollapsed(rail);
  };
  return [collapsed || yielding, setRail];
}
