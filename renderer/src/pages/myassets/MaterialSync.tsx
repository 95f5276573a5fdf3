/*
 * Offers a button that downloads the material and then reports how much of it is ready. The result
 * or the error stays beside the button until the next attempt ends.
 */
import { errMsg } from '@vondrel/bridge';
import { useState } from 'react';

/** Downloads the entries and skills that go along with questions to the user's own AI providers. */
export function MaterialSync() {
  const [isSyncing, setSyncing] = useState(false);
  const [told, setTold] = useState('');
  const sync = async () => {
    setSyncing(true);
    try {
      const { books, skills } = await desk.materials.sync({ force: false });
      setTold(`已就绪：注入语料 ${readyOf(books)}、技能 ${readyOf(skills)}`);
    } catch (error) {
      setTold(`同步失败：${errMsg(error)}`);
    }
    // Reached after success and failure alike, since the error is caught above; the button can
    // then be used again.
    setSyncing(false);
  };
  return (
    <>
      <span className="hint selectable" role="status">
        {told}
      </span>
      <button
        type="button"
        className="btn btn-bare"
        disabled={isSyncing}
        title="把我的书籍词条与技能内容下载到本机：使用「自带模型（BYOK）」通道时，参考书/技能只能用本地内容注入"
        onClick={() => void sync()}
      >
        {isSyncing ? '同步中…' : '⟳ 同步本地内容'}
      </button>
    </>
  );
}

/**
 * Ready items out of all: two ready ones of three give "2/3", and an empty list "0/0".
 */
const readyOf = (items: readonly { ready: boolean }[]) =>
  `${items.filter(({ ready }) => ready).length}/${items.length}`;
