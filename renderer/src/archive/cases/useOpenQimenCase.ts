import type { QimenCaseBrief } from '@vondrel/bridge';
import { materializeQimenConfig, type QimenPlateConfig, restoreQimenConfig } from '@vondrel/qimen';
import { useActions, useReadApp } from '../../app';
import { useOneAtATime } from '../../lib/useOneAtATime';

type Opened = Pick<QimenCaseBrief, 'uid' | 'title' | 'askTime' | 'question' | 'category'>;

/** Opens a saved qimen case in a tab, with the rules with which it was cast, and shows its page. */
export function useOpenQimenCase(): (brief: Opened) => Promise<void> {
  const readApp = useReadApp();
  const { addQimenTab, setPage } = useActions();
  const runOne = useOneAtATime();
  return ({ uid, title, askTime, question, category }) =>
    runOne(async () => {
      const { page } = readApp();
      const config = await readConfig(uid, materializeQimenConfig(readApp().settings));
      addQimenTab({
        askTime: askTime ?? '',
        question: question ?? '',
        category: category ?? '',
        savedUid: uid,
        // Without a title, the tab is named after the question and the bureau.
        ...(title?.trim() && { name: title.trim() }),
        ...(config && { config }),
      });
      // If the user has changed the page meanwhile, it stays.
      if (readApp().page === page) setPage('qimen');
    });
}

async function readConfig(
  uid: string,
  current: QimenPlateConfig,
): Promise<QimenPlateConfig | null> {
  try {
    const config = restoreQimenConfig((await desk.qimen.getCase(uid))?.chartJson, current);
    if (!config) {
      console.warn(
        '[qimen] 案例 %s 没有可用的口径快照（configSnapshot / applied 均缺失），按当前设置打开',
        uid,
      );
    }
    return config;
  } catch (error) {
    console.warn('[qimen] 读取案例 %s 的口径快照失败，按当前设置打开：', uid, error);
    return null;
  }
}
