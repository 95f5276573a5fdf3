import { useState } from 'react';

/** Whether the user draws over the board of this tab. Another tab ends it. */
export function useDrawingOn(tabId: string): [isDrawing: boolean, draw: (on: boolean) => void] {
  const [drawnTab, setDrawnTab] = useState<string>();
  const isDrawing = drawnTab === tabId;
  if (drawnTab !== undefined && !isDrawing) setDrawnTab(undefined);
  return [isDrawing, (on) => setDrawnTab(on ? tabId : undefined)];
}
