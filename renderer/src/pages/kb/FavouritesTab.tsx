import { useState } from 'react';
import type { KbEntryRow } from '@vondrel/bridge';
import { EmptyState } from '../../ui/EmptyState';
import { Column } from './Column';
import { Facts, partsOf, TextPart } from './DetailParts';
import { EntryRows } from './EntryRows';
import { FolderColumn } from './FolderColumn';
import { countText, sourceOf, titleOf } from './kbRows';
import { useRowTexts } from './rowDrafts';
import { useRowList } from './useRowList';
import { useStoredRows } from './useStoredRows';

interface FavouritesTabProps {
  nameOfPack: (packId: string) => string;
  onBooks: () => void;
}

/** Collected entries in their folders, each with a remark. */
export function FavouritesTab({ nameOfPack, onBooks }: FavouritesTabProps) {
  const [folderId, setFolderId] = useState<number>();
  const [selectedId, setSelectedId] = useState('');
  const { rows } = useRowList(() => desk.kb.listEntries({ folderId }), String(folderId));
  const selected = rows?.findIndex(({ id }) => id === selectedId) ?? -1;
  const row = rows?.[selected];
  return (
    <>
      <FolderColumn
        active={folderId}
        count={rows?.length ?? 0}
        onPick={(id) => {
          setFolderId(id);
          setSelectedId('');
        }}
      />
      <Column
        title={`收藏条目${countText(rows)}`}
        tools={
          <button type="button" className="link" onClick={onBooks}>
            ← 浏览书籍
          </button>
        }
      >
        {rows?.length === 0 && (
          <EmptyState text="还没有收藏">
            <p className="hint">官方词条点「收藏」即存入此处</p>
          </EmptyState>
        )}
        <EntryRows
          label="收藏条目"
          listKey={String(folderId)}
          rows={(rows ?? []).map((one) => ({
            key: one.id,
            title: titleOf(one),
            note: partsOf(one.tags).slice(0, 4).join(' · '),
          }))}
          selected={selected}
          onSelect={(place) => setSelectedId(rows?.[place]?.id ?? '')}
        />
      </Column>
      {row ? (
        <FavouriteDetail key={row.id} row={row} source={sourceOf(row, nameOfPack)} />
      ) : (
        <Column title="收藏详情">
          <EmptyState text="选择左侧收藏条目查看 / 记笔记" />
        </Column>
      )}
    </>
  );
}

interface FavouriteDetailProps {
  row: KbEntryRow;
  source: string;
}

function FavouriteDetail({ row, source }: FavouriteDetailProps) {
  const { save, remove } = useStoredRows();
  const [{ note }, change] = useRowTexts(row);
  const { id, starNames, palaceNames, tags, body } = row;
  return (
    <Column
      title={titleOf(row)}
      tools={
        <button type="button" className="btn btn-danger" onClick={() => void remove(row)}>
          移出收藏
        </button>
      }
    >
      <div className="kb-scroll">
        <div className="selectable">
          <Facts
            facts={{ 来自: source, 主星: starNames, 宫位: palaceNames }}
            tags={partsOf(tags)}
          />
          <TextPart title="内容" text={body} />
        </div>
        <section className="kb-text">
          <h3>我的笔记</h3>
          <textarea
            className="field"
            rows={6}
            aria-label="我的笔记"
            placeholder="记录研习心得（仅存本机个人库）"
            value={note}
            onChange={(event) => change({ note: event.target.value })}
          />
          <button
            type="button"
            className="btn btn-primary"
            onClick={() => void save({ id, note }, '笔记已保存')}
          >
            保存笔记
          </button>
        </section>
      </div>
    </Column>
  );
}
