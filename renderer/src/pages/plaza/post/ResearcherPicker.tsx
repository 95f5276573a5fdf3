/*
 * Lists researchers in a dialog, narrowed by a typed name, and gives the chosen one to onPick. The
 * typed text becomes the keyword after a pause, and the list is loaded by keyword through
 * findResearchers, which asks for each way to write it and joins the answers.
 */
import type { ResearcherProfile } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { useApp, usePagination } from '../../../app';
import { GrowingList } from '../../../community/GrowingList';
import { writingsOf } from '@vondrel/bridge/chinese';
import { Avatar } from '../../../ui/Avatar';
import { useDialog } from '../../../ui/DialogProvider';
import { Modal } from '../../../ui/Modal';
import { SearchField } from '../../../ui/SearchField';

interface ResearcherPickerProps {
  selected: ResearcherProfile | null;
  /** Null for a topic that is open to all. */
  onPick: (researcher: ResearcherProfile | null) => void;
  onClose: () => void;
}

const PAUSE_MS = 300;

/** Chooses the researcher to whom a topic is addressed. */
export function ResearcherPicker({ selected, onPick, onClose }: ResearcherPickerProps) {
  const uid = useApp((app) => app.user?.uid);
  const { alert } = useDialog();
  const [typed, setTyped] = useState('');
  const [keyword, setKeyword] = useState('');
  useEffect(() => {
    // Typing restarts the wait, as the cleanup cancels the timer of the former text: keys at 0,
    // 200 and 400 ms set the keyword once, at 700 ms.
    const timer = setTimeout(() => setKeyword(typed.trim()), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [typed]);
  // The last function identifies a row by its userId. This matters because a researcher may be
  // found by two writings, and findResearchers doesn't remove the repeat.
  const rows = usePagination(
    (page, pageSize) => findResearchers(keyword, page, pageSize),
    [keyword],
    ({ userId }) => String(userId),
  );

  return (
    <Modal
      title="指定研习者"
      width={460}
      onClose={onClose}
      footer={
        <>
          <button type="button" className="btn" onClick={() => onPick(null)}>
            不指定（广场公开）
          </button>
          <button type="button" className="btn" onClick={onClose}>
            关闭
          </button>
        </>
      }
    >
      <div className="pick-researcher">
        <SearchField
          placeholder="搜索昵称…"
          value={typed}
          onChange={({ target }) => setTyped(target.value)}
        />
        <GrowingList
          rows={rows}
          empty={keyword ? '没有匹配的研习者' : '暂无研习者数据'}
          end="已展示全部研习者"
        >
          {rows.list.map((row) => (
            <button
              key={row.userId}
              type="button"
              aria-pressed={row.userId === selected?.userId}
              onClick={() => {
                // Compared as text, since uid is a string and userId may be a number. The user's
                // own row stays in the list but can't be picked.
                if (String(row.userId) === uid) void alert('不能选择自己');
                else onPick(row);
              }}
            >
              <Avatar name={row.nickname ?? ''} url={row.avatarUrl} />
              <b translate="no">{row.nickname}</b>
              {row.levelName && <span className="badge badge-brand">{row.levelName}</span>}
            </button>
          ))}
        </GrowingList>
      </div>
    </Modal>
  );
}

/** The service matches characters literally, so this searches each way to write the name. */
async function findResearchers(keyword: string, page: number, pageSize: number) {
  // Asks for the same page of each writing at once. With two writings and a page size of 20, up to
  // 40 rows come back. If one call fails, the whole page fails.
  const answers = await Promise.all(
    writingsOf(keyword).map((word) => desk.community.researchers(word, page, pageSize)),
  );
  // Totals of 12 and 5 give 17. If one is unknown, so is the sum, because a partial sum would be
  // too low and could make the list seem complete too early.
  return {
    list: answers.flatMap(({ list }) => list),
    total: answers.reduce<number | undefined>(
      (sum, { total }) => (sum === undefined || total === undefined ? undefined : sum + total),
      0,
    ),
  };
}
