import type { KbEntryInput, KbEntryRow } from '@vondrel/bridge';
import { SparkIcon } from '../../ui/icons';
import { TextArea } from '../../ui/TextArea';
import { Column } from './Column';
import { Facts, TextPart, UnsavedBadge } from './DetailParts';
import { isOwnNote, titleOf } from './kbRows';
import { storeNewTexts, useRowTexts } from './rowDrafts';
import { useStoredRows } from './useStoredRows';
import { useStudyLinks } from './useStudyLinks';

/** A note from a chart tells its birth, for the user alone: the question needs only the facts. */
const BIRTH = /^生辰：. (?:公历|农历).*\n?/gm;

interface NoteDetailProps {
  row: KbEntryRow;
  source: string;
  /** Called when the list beside it has to show the row as it is now. */
  onEdit: () => void;
}

/** A note of the user's own, or an entry with the remark on it. */
export function NoteDetail({ row, source, onEdit }: NoteDetailProps) {
  const { tried, save, remove } = useStoredRows();
  const { askStudy } = useStudyLinks();
  const [texts, change] = useRowTexts(row, onEdit);
  const own = isOwnNote(row);
  const { id, body, starNames, palaceNames } = row;
  const saved: KbEntryInput = own
    ? { id, title: texts.title.trim(), body: texts.body, tags: texts.tags.trim() }
    : { id, note: texts.note };
  const ask = () =>
    tried('AI 讲解失败', async () => {
      await storeNewTexts(id);
      const stored = (await desk.kb.getEntry(id)) ?? row;
      askStudy(stored.title || '我的笔记', [stored.body?.replace(BIRTH, ''), stored.note]);
    });
  const tools = (
    <div className="kb-tools">
      <button
        type="button"
        className="btn btn-primary"
        onClick={() => void save(saved, own ? '笔记已保存' : '备注已保存')}
      >
        {own ? '保存' : '保存备注'}
      </button>
      <button
        type="button"
        className="btn"
        title={`AI 讲解：把${own ? '笔记内容' : '词条内容+备注'}作为上下文带入研习`}
        onClick={() => void ask()}
      >
        <SparkIcon /> AI 讲解
      </button>
      <button type="button" className="btn btn-danger" onClick={() => void remove(row)}>
        删除
      </button>
    </div>
  );
  if (own) {
    return (
      <Column
        title={
          <>
            笔记 <UnsavedBadge row={row} />
          </>
        }
        tools={tools}
      >
        {/* Not at every letter: a change of the page ends the browser's undo step. */}
        <div className="kb-scroll kb-note" onFocus={onEdit} onBlur={onEdit}>
          <input
            className="field"
            aria-label="标题"
            placeholder="笔记标题（可空）"
            value={texts.title}
            onChange={(event) => change({ title: event.target.value })}
          />
          <input
            className="field"
            aria-label="标签"
            placeholder="标签（逗号分隔，可空）"
            value={texts.tags}
            onChange={(event) => change({ tags: event.target.value })}
          />
          <TextArea
            className="field"
            aria-label="正文"
            rows={12}
            placeholder="写点什么…（保存后可直接「AI 讲解」带入研习）"
            value={texts.body}
            onChange={(event) => change({ body: event.target.value })}
          />
        </div>
      </Column>
    );
  }
  return (
    <Column title={titleOf(row)} tools={tools}>
      <div className="kb-scroll" onFocus={onEdit} onBlur={onEdit}>
        <div className="selectable">
          <Facts facts={{ 来自: source, 主星: starNames, 宫位: palaceNames }} tags={[]} />
          <TextPart title="内容" text={body} />
        </div>
        <section className="kb-text">
          <h3>
            我的笔记 <UnsavedBadge row={row} />
          </h3>
          <TextArea
            className="field"
            rows={8}
            aria-label="我的笔记"
            placeholder="记录研习心得（保存在本机个人库）"
            value={texts.note}
            onChange={(event) => change({ note: event.target.value })}
          />
        </section>
      </div>
    </Column>
  );
}
