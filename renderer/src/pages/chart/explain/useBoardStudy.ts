import { useLayoutEffect, useState } from 'react';
import { useApp } from '../../../app';
import { readSetting } from '../../../settings/table';
import { StudyPopup } from './StudyPopup';

/** Whether 研习 is on, and the pop-up of the board. It closes when the tab or the style changes. */
export function useBoardStudy<Hover>(tabId: string) {
  const studyOn = useApp((app) => readSetting(app.settings, 'study.hover.enabled'));
  const panType = useApp((app) => app.panType);
  const [popup] = useState(() => new StudyPopup<Hover>());
  useLayoutEffect(() => popup.close, [popup, tabId, panType, studyOn]);
  return { studyOn, popup };
}
