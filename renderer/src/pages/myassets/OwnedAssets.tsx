/*
 * Shows what the user owns from the catalogue, split into books, entry packs and skills. Someone
 * signed out gets a login prompt instead; otherwise `WhenLoaded` passes the loaded rows on to the
 * sections. Books open in the reader, while packs and skills are handed over to the study.
 */
import type { AssetType } from '@vondrel/bridge';
import { useActions, useApp } from '../../app';
import { useStudyHandOver } from '../../study/handOver/useStudyHandOver';
import { EmptyState } from '../../ui/EmptyState';
import { WhenLoaded } from '../../ui/WhenLoaded';
import { BookCard, EntryCard, SkillCard } from './cards';
import { Section } from './Section';
import { type OwnedAsset, useMyAssets } from './useMyAssets';

/** The user's items of the catalogue, one section for each kind. */
export function OwnedAssets() {
  // Waits until it is known whether there is a user, so the login prompt doesn't flash up for
  // someone who is signed in.
  const isSignedOut = useApp((app) => app.userReady && !app.user);
  const { setShowLogin } = useActions();
  // Called before the early return, because React needs the same hooks in the same order on each
  // render.
  const assets = useMyAssets();
  if (isSignedOut) {
    return (
      <EmptyState text="登录后可查看「我的资产」">
        <button type="button" className="btn btn-primary" onClick={() => setShowLogin(true)}>
          登录
        </button>
      </EmptyState>
    );
  }
  return <WhenLoaded from={assets}>{(rows) => <Sections rows={rows} />}</WhenLoaded>;
}

function Sections({ rows }: { rows: readonly OwnedAsset[] }) {
  const { setPage, setBookReadFocus } = useActions();
  const { goRunEntry, goRunSkill } = useStudyHandOver();
  // With nothing at all, one message replaces three empty sections. If only one kind is missing,
  // its section shows its own text.
  if (rows.length === 0) {
    return <EmptyState text="这里还没有内容，书籍、词条与技能可在「资源市场」找到" />;
  }
  const ofType = (type: AssetType) => rows.filter(({ assetType }) => assetType === type);
  const goRead = ({ assetId, name }: OwnedAsset) => {
    // Tells the reader which item to open and that the user came from this page.
    setBookReadFocus({ assetId, name, from: 'myassets' });
    setPage('bookread');
  };
  // Serves the entry packs, whatever its name suggests. The event needs the `chars` that the
  // hand-over returns, so it is sent only after that has finished; if the hand-over rejects, no
  // event is sent.
  const goStudyBook = async ({ assetId, name }: OwnedAsset) => {
    const chars = await goRunEntry(assetId, name);
    desk.track.event('kb_send_to_ai', { assetId, chars });
  };
  // Each section gets its own filtered list, in the order of `rows`, so `assetId` only has to be
  // unique within one kind to serve as a key.
  const [books, packs, skills] = [ofType('BOOK'), ofType('ENTRY'), ofType('SKILL')];
  return (
    <>
      <Section
        title="我的书籍"
        count={`${books.length} 本`}
        empty="还没有书籍，可在「资源市场」找到；书籍只供阅读、不参与 AI 注入"
      >
        {books.map((row) => (
          <BookCard key={row.assetId} row={row} onUse={goRead} />
        ))}
      </Section>
      <Section
        title="我的词条"
        count={`${packs.length} 项`}
        note={
          <span className="hint" title="词条包没有正文，不提供整本阅读">
            AI 注入语料 · 词条可读
          </span>
        }
        empty="还没有词条包，可在「资源市场」的「AI注入」里找到"
      >
        {packs.map((row) => (
          <EntryCard key={row.assetId} row={row} onUse={(pack) => void goStudyBook(pack)} />
        ))}
      </Section>
      <Section
        title="我的技能"
        count={`${skills.length} 项`}
        isWide
        empty="还没有技能，可在「资源市场」找到"
      >
        {skills.map((row) => (
          <SkillCard key={row.assetId} row={row} onUse={goRunSkill} />
        ))}
      </Section>
    </>
  );
}
