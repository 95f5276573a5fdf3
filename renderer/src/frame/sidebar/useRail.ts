import { useState } from 'react';
import { type AppState, useActions, useApp } from '../../app';
import { readSetting } from '../../settings/table';

const isStudyPanelOpen = ({ page, rightDock, settings }: AppState) =>
  page === 'chart' && rightDock === 'study' && readSetting(settings, 'mingpan.study.showStudy');

/**
 * Tells whether the sidebar is narrow. It becomes narrow when the study panel opens, until the user
 * widens it.
 */
export function useRail(): [rail: boolean, setRail: (rail: boolean) => void] {
  const collapsed = useApp((app) => app.sidebarCollapsed);
  const studyPanel = useApp(isStudyPanelOpen);
  const { setSidebarCollapsed } = useActions();
  const [yielding, setYielding] = useState(false);
  // Starts with false, so that a panel that is open at the start also narrows the sidebar.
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
