/*
 * Shows one entry with its facts, its original text and its explanation, and offers to collect it
 * or to ask the AI about it. Collecting is left to the caller, while asking goes through askStudy
 * with both texts. The scrolling part is keyed by pack and entry key, so another entry gets a
 * fresh element that starts at its top.
 */
import { SparkIcon, StarIcon } from '../../ui/icons';
import { Column } from './Column';
import { Facts, TextPart } from './DetailParts';
import type { PackEntry } from './packEntry';
import { useStudyLinks } from './useStudyLinks';

interface EntryDetailProps {
  packId: string;
  entry: PackEntry;
  onFavorite: () => void;
}

/** One entry in full. */
export function EntryDetail({ packId, entry, onFavorite }: EntryDetailProps) {
  const { askStudy } = useStudyLinks();
  const { section, key, originalText, vernacularText, bookTitle, sihua, tags } = entry;
  // An empty section counts as missing too, so the key takes its place both as the heading and as
  // the subject of the question.
  const heading = section || key;
  const ask = () => {
    askStudy(heading, [originalText, vernacularText]);
    // The event carries only the id of the pack; the texts of the entry aren't part of it.
    desk.track.event('kb_explain_entry', { packId });
  };
  return (
    <Column
      title={heading}
      tools={
        <>
          <button type="button" className="btn" onClick={onFavorite}>
            <StarIcon /> 收藏
          </button>
          <button
            type="button"
            className="btn btn-primary"
            title="AI 讲解：对当前词条提问（携带原文上下文，进入研习对话）"
            onClick={ask}
          >
            <SparkIcon /> AI 讲解
          </button>
        </>
      }
    >
      <div key={`${packId} ${key}`} className="kb-scroll selectable">
        <Facts
          facts={{
            出自: bookTitle,
            主星: entry.starNames.join(' / '),
            宫位: entry.palaceNames.join(' / '),
            格局: entry.patternNames.join(' / '),
            四化: sihua.join(' / '),
          }}
          tags={tags}
        />
        <TextPart title="原文" text={originalText} isQuoted />
        <TextPart title="释义" text={vernacularText} />
      </div>
    </Column>
  );
}
