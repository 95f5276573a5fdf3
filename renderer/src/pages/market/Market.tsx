/*
 * Draws the market page around one piece of state, the query of kind, category and page number.
 * Tabs, chips and pager only replace that query; `useShelfPage` turns it into a shelf, and all
 * counts, chips and cards are derived from the shelf. A card either opens the details dialog or
 * hands its item over to the study. Signed-out visitors can browse, but the dialog waits until
 * there is a user.
 */
import type { AssetProduct, AssetType } from '@vondrel/bridge';
import { useLayoutEffect, useRef, useState } from 'react';
import { useActions, useApp } from '../../app';
import { useStudyHandOver } from '../../study/handOver/useStudyHandOver';
import { Chip } from '../../ui/Chip';
import { EmptyState, FailedState, LoadingState } from '../../ui/EmptyState';
import { Page } from '../../ui/Page';
import { Tabs } from '../../ui/Tabs';
import { AssetCard } from './AssetCard';
import { AssetDetailDialog } from './AssetDetailDialog';
import { KINDS } from './kinds';
import { GuestNote, InjectionNote } from './notes';
import { ShelfPager } from './ShelfPager';
import { totalPagesOf } from './shelfPages';
import { CATEGORY_ALL, type ShelfQuery, useShelfPage } from './useShelfPage';
import './market.css';

/**
 * The tabs follow the key order of `KINDS`: books, entries, skills. The cast is needed because
 * `Object.keys` returns plain strings.
 */
const MARKET_MENUS = (Object.keys(KINDS) as AssetType[]).map((key) => ({
  key,
  label: KINDS[key].menu,
  title: `查看全部${KINDS[key].menu}`,
}));

/** The catalogue of books, entry packs and skills. */
export function Market() {
  const isGuest = useApp((app) => !app.user);
  // `isGuest` is also true while the user isn't known yet. The guest note therefore waits for this
  // flag, or it would flash up for someone who is signed in.
  const userReady = useApp((app) => app.userReady);
  const { setPage, setShowLogin, setMyAssetsBack, setBookReadFocus, setKbEntryFocus } =
    useActions();
  const { goRunEntry, goRunSkill } = useStudyHandOver();
  const [query, setQuery] = useState<ShelfQuery>({
    kind: 'BOOK',
    category: CATEGORY_ALL,
    pageNo: 1,
  });
  // A new query object with the same three values asks for nothing new, because the hook depends
  // on the values. `reload` repeats the current query.
  const { shelf, error, isLoading, reload, onLogin } = useShelfPage(query);
  /**
   * The item whose details are open. Guests see them only after the login, which opens them by
   * itself.
   */
  const [chosen, setChosen] = useState<AssetProduct | null>(null);
  const body = useRef<HTMLDivElement>(null);

  const { kind, category, pageNo } = query;
  const { list, total, typeTotal, categories } = shelf;
  const { label, unit } = KINDS[kind];
  // At least 1, even for an empty shelf, so the correction below settles after one step. With 24
  // rows, 12 on a page and `pageNo` 3, it sets page 2, and 2 > 2 no longer holds. It must wait for
  // an answer without an error, since `total` may belong to an older query until then.
  const totalPages = totalPagesOf(total, shelf.pageSize);
  // There are fewer pages than before, so this goes to the last one.
  if (!isLoading && !error && pageNo > totalPages) setQuery({ ...query, pageNo: totalPages });
  // A layout effect runs before the browser paints, so a new page never appears at the old scroll
  // position first. A reload keeps the position, because none of the three values changes.
  useLayoutEffect(() => {
    body.current?.scrollTo(0, 0);
  }, [kind, category, pageNo]);

  // Until the first answer the numbers are unknown, not 0.
  const hasCounts = typeTotal > 0 || (!isLoading && !error);
  // The first chip counts the whole kind, not the filtered rows. If the service names no
  // categories, it is the only chip and the row of chips is left out.
  const chips = [{ code: CATEGORY_ALL, desc: '全部', count: typeTotal }, ...categories];
  const categoryName = chips.find(({ code }) => code === category)?.desc ?? '';

  // The item is stored for guests, too. Their dialog stays hidden by the `!isGuest` test at the
  // end of the page, and appears once the login has provided a user.
  const openDetail = (row: AssetProduct) => {
    setChosen(row);
    if (isGuest) setShowLogin(true);
  };
  // The row's own type decides here, not the selected tab.
  const runAsset = (row: AssetProduct) => {
    if (row.assetType === 'ENTRY') void goRunEntry(row.assetId, row.name);
    else goRunSkill(row);
  };
  // Entry packs have no text to read as a whole, so they open in the `kb` page and everything else
  // in the book reader. `as const` keeps `from` the literal 'market' instead of a plain string.
  const read = ({ assetType, assetId, name }: AssetProduct) => {
    const focus = { assetId, name, from: 'market' } as const;
    if (assetType === 'ENTRY') setKbEntryFocus(focus);
    else setBookReadFocus(focus);
    setPage(assetType === 'ENTRY' ? 'kb' : 'bookread');
  };

  return (
    <Page
      title="资源市场"
      layout="fixed"
      tools={
        <>
          <button
            type="button"
            className="btn btn-bare"
            title="重新加载当前分类与页码的列表（不重置筛选与页码）"
            disabled={isLoading}
            onClick={reload}
          >
            {isLoading ? '刷新中…' : '刷新'}
          </button>
          <button
            type="button"
            className="btn btn-bare"
            title="在单独的页面查看我的书籍与技能"
            onClick={() => {
              // The assets page reads this value for its back button, so it has to be set along
              // with the page change. Otherwise the button would lead to whatever was stored
              // before.
              setMyAssetsBack('market');
              setPage('myassets');
            }}
          >
            我的资产
          </button>
        </>
      }
    >
      <div className="market">
        <Tabs
          isColumn
          label="资源类型"
          items={MARKET_MENUS}
          active={kind}
          onPick={(next) => {
            // The category and page belong to the old kind, so both start over. Picking the active
            // tab again must do nothing, or it would drop the user's filter.
            if (next !== kind) setQuery({ kind: next, category: CATEGORY_ALL, pageNo: 1 });
          }}
        />
        <div ref={body} className="market-body page-scroll">
          <p className="hint">
            左侧按「书籍 / AI注入 / 技能」切换，列表按术数门类（紫微斗数 / 八字 / 奇门 / 六爻 /
            大六壬…）筛选。书籍供阅读，不参与 AI 注入；词条包供 AI 研习作答时引用，没有正文；技能是
            AI 研习作答时遵循的方法。
          </p>
          {isGuest && userReady && <GuestNote onLogin={() => setShowLogin(true)} />}
          <h2 className="market-head">
            {label}
            {hasCounts && (
              <small>
                共 {typeTotal} {unit}
                {category !== CATEGORY_ALL && ` · 已筛「${categoryName}」${total} ${unit}`}
              </small>
            )}
          </h2>
          {kind === 'ENTRY' && <InjectionNote />}
          {chips.length > 1 && (
            <div className="market-chips" role="group" aria-label="术数门类">
              {chips.map(({ code, desc, count }) => (
                <Chip
                  key={code}
                  label={desc}
                  count={count}
                  title={`${desc}${label}（${count} ${unit}）`}
                  isActive={code === category}
                  onPick={() => {
                    // Goes back to page 1, because the filtered list may have fewer pages than the
                    // current page number.
                    if (code !== category) setQuery({ kind, category: code, pageNo: 1 });
                  }}
                />
              ))}
            </div>
          )}
          {isLoading ? (
            <LoadingState />
          ) : error ? (
            <FailedState text={error} onRetry={reload} onLogin={onLogin} />
          ) : list.length === 0 ? (
            <EmptyState
              text={
                category === CATEGORY_ALL
                  ? `暂无上架${label}（发布后自动出现）`
                  : `「${categoryName}」下暂无${label}`
              }
            />
          ) : (
            <>
              <ul className={kind === 'SKILL' ? 'market-shelf market-skills' : 'market-shelf'}>
                {list.map((row) => (
                  <li key={`${row.assetType}:${row.assetId}`}>
                    <AssetCard row={row} onDetail={openDetail} onStudy={runAsset} />
                  </li>
                ))}
              </ul>
              <ShelfPager
                page={pageNo}
                totalPages={totalPages}
                count={`${total} ${unit}`}
                onPage={(next) => setQuery({ ...query, pageNo: next })}
              />
            </>
          )}
        </div>
      </div>
      {chosen && !isGuest && (
        <AssetDetailDialog
          row={chosen}
          onClose={() => setChosen(null)}
          onStudy={(row) => {
            // Closes the dialog first, so it doesn't stay open over the study.
            setChosen(null);
            runAsset(row);
          }}
          onRead={read}
        />
      )}
    </Page>
  );
}
