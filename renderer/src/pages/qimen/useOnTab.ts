import { useState } from 'react';

/** Whether an action such as saving is active on this tab. Switching to another tab ends it. */
export function useOnTab(tabId: string): [isOn: boolean, turn: (on: boolean) => void] {
  const [onTab, setOnTab] = useState<string>();
  const isOn = onTab === tabId;
  if (onTab !== undefined && !isOn) setOnTab(undefined);
  return [isOn, (on) => setOnTab(on ? tabId : undefined)];
}
