/*
 * Turns the explanations on hover on and off, by a button or by the keyboard. The state is the
 * stored setting study.hover.enabled: the hook flips it, and the button shows it and calls the
 * toggle that it is given. Each mounted use of the hook adds its own listener to the window.
 */
import { useEffect, useEffectEvent } from 'react';
import { useActions, useApp, useReadApp } from '../../app';
import { readSetting, storedFlag } from '../../settings/table';
import { useDialog } from '../../ui/DialogProvider';

const TIP =
  '盘面研习已开启：悬停盘面元素 500ms 出解读浮窗（紫微=宫位/单星；八字=干支/十神/长生/纳音/关系）；' +
  '再次 Ctrl/Cmd+E 关闭。（右侧「AI 研习」面板由设置 → 入口控制，与本开关无关）';

/**
 * Toggles 研习 on Ctrl/Cmd+E, and returns the same toggle. The first time, an explanation is shown.
 */
export function useStudySwitch(): () => void {
  const readApp = useReadApp();
  const { setSettingValue } = useActions();
  const { alert } = useDialog();

  const toggle = () => {
    // Read at the moment of the toggle, not taken from an earlier render.
    const { settings } = readApp();
    const isOn = !readSetting(settings, 'study.hover.enabled');
    setSettingValue('study.hover.enabled', storedFlag(isOn));
    // The tip appears only on turning on, and is marked as shown before it opens.
    if (!isOn || readSetting(settings, 'study.hover.tipShown.v2')) return;
    setSettingValue('study.hover.tipShown.v2', '1');
    void alert(TIP);
  };

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (!(event.ctrlKey || event.metaKey) || event.shiftKey || event.altKey) return;
    // With Caps Lock on, the key arrives as "E".
    if (event.key.toLowerCase() !== 'e') return;
    event.preventDefault();
    // A key held down repeats; the browser's own action stays blocked, but only the first press
    // toggles.
    if (!event.repeat) toggle();
  });
  useEffect(() => {
    const listen = (event: KeyboardEvent) => onKeyDown(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
  return toggle;
}

export function StudySwitch({ onToggle }: { onToggle: () => void }) {
  const isOn = useApp((app) => readSetting(app.settings, 'study.hover.enabled'));
  return (
    <button
      type="button"
      className="btn btn-bare"
      aria-pressed={isOn}
      title="盘面研习：悬停盘面元素 500ms 出解读浮窗（紫微=宫位/单星；八字=干支/十神/长生/纳音/关系）。只管盘面内弹窗；右侧「AI 研习」面板由设置 → 入口控制。快捷键 Ctrl/Cmd+E"
      onClick={onToggle}
    >
      研习 {isOn ? 'ON' : 'OFF'}
    </button>
  );
}
