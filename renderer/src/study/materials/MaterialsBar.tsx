/*
 * Renders the bar with the reference books and the skill for the next questions, and lets the user
 * change both. The choice lives in `choice`: the bar reads it, removal writes back to it, and the
 * pickers receive the same object, so the only state kept here is which picker is open. For the
 * user's own provider, OwnModelLines first asks whether the skill fits beside the charts. What
 * remains goes to LocalLine, which compares it with the ids missing on this computer and offers a
 * download.
 */
import { bookTitle } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { firstClick } from '../../lib/firstClick';
import { BookIcon, CloseIcon, PencilIcon, SettingsIcon, WarningIcon } from '../../ui/icons';
import type { CaseCtx } from '../cases/caseCtx';
import { BookPicker, SkillPicker } from './MaterialPickers';
import { MAX_REF_BOOKS } from './refBooks';
import { type LocalMaterials, namesOf } from './useLocalMaterials';
import type { MaterialChoice } from './useMaterialChoice';
import { useSkillRoom } from './useSkillRoom';
import type { StudyCatalogue } from './useStudyCatalogue';
import './materials.css';

interface MaterialsBarProps {
  catalogue: StudyCatalogue;
  choice: MaterialChoice;
  /**
   * Read only when `isByok` is true, because LocalLine is not rendered otherwise.
   */
  local: LocalMaterials;
  isByok: boolean;
  /** The cases whose charts are sent with the next question. */
  cases: readonly CaseCtx[];
  /** Set beside a board, where there is less room. */
  isNarrow?: boolean;
  /** Returns false if the user may not pick yet, for example before signing in. */
  mayPick?: (what: 'books' | 'skill') => boolean;
  /** A hint if the skill cannot be used now. */
  skillNote?: ReactNode;
}

/** The reference books and the skill that are sent with each question. */
export function MaterialsBar(props: MaterialsBarProps) {
  const { catalogue, choice, isNarrow = false, mayPick = () => true, skillNote } = props;
  const { books, setBooks, skill, customSkill, isSkillGone, setSkillChoice } = choice;
  // One state for both pickers, so opening one closes the other.
  const [open, setOpen] = useState<'books' | 'skill' | null>(null);
  // A refusal from `mayPick` leaves `open` as it was. Any message to the user has to come from
  // `mayPick` itself.
  const pick = (what: 'books' | 'skill') => mayPick(what) && setOpen(what);
  const picker = { catalogue, choice, isNarrow, onClose: () => setOpen(null) };
  // Beside a board the label is always the short one. Elsewhere it depends on the list: no books
  // gives ＋ 选择书籍, one or more gives ＋ 添加.
  const addBooks = isNarrow || books.length > 0 ? '＋ 添加' : '＋ 选择书籍';
  // Stays undefined without a custom skill, so that `??` below can fall through to the official
  // one.
  const own = customSkill && {
    sign: <PencilIcon />,
    name: customSkill.name,
    title: '自建技能只保存在本机：提问时把它的正文并入问题',
  };
  // The user's own skill wins over an official one. If neither is found this is undefined, and
  // `isSkillGone` then decides between the button for a deleted skill and the normal one for
  // choosing.
  const shown =
    own ??
    (skill && {
      sign: !isNarrow && <SettingsIcon />,
      name: skill.name,
      title: `技能：${skill.name}（回答将按该技能流程/口径进行）`,
    });
  return (
    <div className="study-materials">
      <span className="study-materials-part">
        <b>
          <BookIcon /> 参考书
        </b>
        {books.map(({ assetId, name }) => (
          <Chosen
            key={assetId}
            sign={!isNarrow && <BookIcon />}
            name={name}
            title={`以${bookTitle(name)}为参考书目：每次提问都检索其中相关条目作为参考（提问越具体，命中越准）`}
            removeTitle="移除这本参考书"
            onRemove={() => setBooks(books.filter((book) => book.assetId !== assetId))}
          />
        ))}
        {books.length >= MAX_REF_BOOKS && (
          <span className="hint" title="参考书最多 4 本，先移除一本再添加">
            已满 4 本
          </span>
        )}
        <button
          type="button"
          className="link"
          title="选择可供 AI 引用的词条包：可多选，最多 4 本"
          onClick={() => pick('books')}
        >
          {addBooks}
        </button>
      </span>
      <span className="study-materials-part">
        <b>
          <SettingsIcon /> 技能
        </b>
        {shown && (
          <Chosen
            {...shown}
            isOwn={Boolean(own)}
            removeTitle="解除技能"
            onRemove={() => setSkillChoice(null)}
          />
        )}
        {isSkillGone && (
          <button
            type="button"
            className="link"
            title="该自建技能已被删除，请重新选择"
            onClick={() => setSkillChoice(null)}
          >
            ＋ 技能已被删除，重新选择
          </button>
        )}
        {!shown && !isSkillGone && (
          <button
            type="button"
            className="link"
            title="官方技能按其流程作答；自建技能把正文并入问题，只保存在本机"
            onClick={() => pick('skill')}
          >
            {isNarrow ? '＋ 选择' : '＋ 选择技能'}
          </button>
        )}
        {skillNote}
      </span>
      <OwnModelLines {...props} />
      {open === 'books' && <BookPicker {...picker} />}
      {open === 'skill' && <SkillPicker {...picker} />}
    </div>
  );
}

interface ChosenProps {
  /**
   * May be `false`, as it is for official skills and books beside a board; React then renders
   * nothing in its place.
   */
  sign: ReactNode;
  name: string;
  title: string;
  isOwn?: boolean;
  /**
   * Also forms the button's accessible name together with `name`, because the books share the same
   * text here and would otherwise sound alike.
   */
  removeTitle: string;
  onRemove: () => void;
}

function Chosen({ sign, name, title, isOwn, removeTitle, onRemove }: ChosenProps) {
  // `|| undefined` drops the `data-own` attribute for other entries. A plain `false` would be
  // written out as the text "false", which a selector on the bare attribute still matches.
  return (
    <span className="study-chosen" data-own={isOwn || undefined}>
      {sign}
      <span title={title}>{name}</span>
      <button
        type="button"
        title={removeTitle}
        aria-label={`${removeTitle}：${name}`}
        onClick={(event) => firstClick(event, onRemove)}
      >
        <CloseIcon />
      </button>
    </span>
  );
}

const MISSING =
  '当前通道是「自带模型（BYOK）」：请求直连厂商，参考书/技能只能用本地副本。提问时会自动下载未就绪的内容，下载不到的不会带上。也可以点此先下载。';
const READY =
  '当前通道是「自带模型（BYOK）」：参考书/技能内容已落到本地，提问时随提示词一并发出（知识原文会明文发送给模型厂商）';

const NO_ROOM =
  '命盘资料之外，当前模型的上下文放不下技能内容，提问时不会带上它。可换用上下文更大的模型（在「设置 → AI 通道」里填写它的上下文），或改用官方通道。';

/** Tells whether the user's own provider can use the chosen books and skill. */
function OwnModelLines(props: MaterialsBarProps) {
  const { choice, cases, isByok, isNarrow = false } = props;
  const { books, skill } = choice;
  // Hooks must run in the same order on each render, so this call stands before the early return.
  // Without an id it reports room at once and builds no chart context. While the first check is
  // still running it also counts as room, so the warning does not flash up.
  const hasSkillRoom = useSkillRoom(isByok ? skill?.assetId : undefined, cases, isNarrow);
  if (!isByok) return null;
  // A skill without room is not sent, so it must not be reported as missing either. The books are
  // still checked.
  const needed = { books, skill: hasSkillRoom ? skill : undefined };
  return (
    <>
      {skill && !hasSkillRoom && (
        <span className="study-warn" title={NO_ROOM}>
          <WarningIcon /> 当前模型的上下文太小，放不下技能
        </span>
      )}
      {(books.length > 0 || needed.skill) && <LocalLine local={props.local} needed={needed} />}
    </>
  );
}

interface LocalLineProps {
  local: LocalMaterials;
  needed: Pick<MaterialChoice, 'books' | 'skill'>;
}

/**
 * Shows whether the books and the skill are on this computer. For the user's own provider, they are
 * read from there.
 */
function LocalLine({ local, needed }: LocalLineProps) {
  // Undefined means that the check has not finished. An empty array is truthy and goes on to the
  // message that all is ready.
  if (!local.missing) return null;
  // Ids outside `needed` are ignored. With book `a`, skill `s` and missing ids [`s`], a skill
  // without room leaves no names here, and the line says ready.
  const missing = namesOf(needed, local.missing);
  return (
    <button
      type="button"
      className="link study-local"
      data-warn={missing.length > 0 || undefined}
      title={missing.length > 0 ? MISSING : READY}
      onClick={() => void local.runMatSync()}
    >
      {local.isSyncing && '本地资料同步中…'}
      {!local.isSyncing && missing.length === 0 && '本地资料已就绪'}
      {!local.isSyncing && missing.length > 0 && (
        <>
          <WarningIcon /> 本地资料未就绪 {missing.length} 项：{missing.join('、')} · 点此下载
        </>
      )}
    </button>
  );
}
