import { useActions, useApp } from '../../app';
import { sectionOf } from '../../settings/sections';

/** Opens 设置 → AI 通道. Undefined in floating windows, which have no settings page. */
export function useSettingsLink(): (() => void) | undefined {
  const isMainWindow = useApp((app) => app.isMainWindow);
  const { setPage, setSettingsSection } = useActions();
  if (!isMainWindow) return undefined;
  return () => {
    setSettingsSection(sectionOf('ai'));
    setPage('settings');
  };
}
