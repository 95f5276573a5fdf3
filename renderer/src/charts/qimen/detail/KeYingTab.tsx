/*
 * Lists what the pairs within a palace mean: heaven with earth stem, star with door, and door or
 * star with the heaven stem, followed by the bad patterns. The cards take their entries from
 * `PalaceDetail`. Where a pair of star and door has no entry, or for door and star with a stem,
 * the relation of the five elements is looked up among the edges of the palace and put into words.
 */
import type { KeYingItem, PalaceDetail, QimenPalace, QimenPlateConfig } from '@vondrel/qimen';
import type { ReactNode } from 'react';
import { ChevronRight, InfoIcon } from '../../../ui/icons';
import { joinParts } from '../relations/relationTexts';
import {
  centerGongNote,
  findEdgeByLabels,
  firstItemOf,
  ganWuXing,
  keYingHitOf,
  menWuXing,
  nameTags,
  relPhrase,
  shengSideNote,
  starWuXing,
  wuXingChainOf,
} from './keYingTexts';

interface KeYingTabProps {
  detail: PalaceDetail;
  isCenter: boolean;
  config: Partial<QimenPlateConfig> | undefined;
}

/**
 * Marks the cards whose statement is derived from the elements and not read from a table.
 */
const QM_PALACE_DERIVED_NOTE = '仅五行生克，无断语';

/** 克应 of the pairs within a palace, and its bad patterns. */
export function KeYingTab({ detail, isCenter, config }: KeYingTabProps) {
  const palace = detail.gong;
  // The entry for stems lodged from the centre. The centre itself gets a note instead. If there is
  // an entry, the palace's own card is labelled 本宫 as well, to tell the two stem cards apart.
  const lodged = isCenter ? undefined : keYingHitOf(detail, 'GAN_GAN', 'ji');
  return (
    <div className="qm-responses">
      {isCenter && <p className="qm-response qm-response-note">{centerGongNote(config)}</p>}
      <GanGanCard detail={detail} isLodgedWith={lodged !== undefined} />
      {lodged && <LodgedCard item={lodged} kongWang={palace.kongWang} />}
      <StarDoorCard detail={detail} />
      <GanCard
        title="门 × 干（天盘干）"
        partName="八门"
        part={palace.men}
        element={menWuXing(palace.men ?? '')}
        item={detail.ganDoor}
        detail={detail}
      />
      <GanCard
        title="星 × 干（天盘干）"
        partName="九星"
        part={palace.xing}
        element={starWuXing(palace.xing ?? '')}
        item={detail.ganStar}
        detail={detail}
      />
      <OmenCard detail={detail} />
    </div>
  );
}

/**
 * `note` may be false, so that callers can write a condition in its place.
 */
interface CardProps {
  title: string;
  note?: string | false;
  look?: string;
  children: ReactNode;
}

function Card({ title, note, look = '', children }: CardProps) {
  return (
    <section className={`qm-response ${look}`}>
      <h3>
        {title}
        {note && <small>{note}</small>}
      </h3>
      {children}
    </section>
  );
}

function NameLine({ item, kongWang }: { item: KeYingItem; kongWang: boolean }) {
  // One entry can carry several names, each shown as its own tag. Without any, a placeholder keeps
  // the line from being empty.
  const tags = nameTags(item.name);
  return (
    <p className="qm-response-name">
      <ChevronRight />{' '}
      {tags.length > 0 ? tags.map((tag) => <b key={tag}>{tag}</b>) : '（无格局名）'}
      {item.gradeText && `（${item.gradeText}）`}
      {kongWang && <span className="badge">空亡</span>}
    </p>
  );
}

/**
 * Callers pass `false` for a part that is present. With a heaven stem but no earth stem the parts
 * are `false` and 地盘干, and the text reads 本宫无地盘干. At least one part must be missing, or the
 * sentence names nothing.
 */
const Missing = ({ parts, end = '' }: { parts: readonly (string | false)[]; end?: string }) => (
  <p className="hint">{`— 本宫无${parts.filter(Boolean).join('/')}${end}`}</p>
);

function Stems({ tian, di, children }: { tian: string; di: string; children?: ReactNode }) {
  return (
    <p>
      天盘 <b>{tian}</b> ＋ 地盘 <b>{di}</b> {children}
    </p>
  );
}

function GanGanCard({ detail, isLodgedWith }: { detail: PalaceDetail; isLodgedWith: boolean }) {
  const { tianGan, diGan, men, xing, kongWang } = detail.gong;
  // The hit recorded for the palace itself comes first, then the general entry. If both are absent
  // though the stems are there, the card says that the table lacks this pair.
  const item = keYingHitOf(detail, 'GAN_GAN', 'self') ?? detail.ganGan;
  return (
    <Card title="十干克应（天盘干 × 地盘干）" note={isLodgedWith && '本宫'}>
      {tianGan && diGan ? (
        <>
          <Stems tian={tianGan} di={diGan} />
          {item ? (
            <>
              <NameLine item={item} kongWang={kongWang} />
              <p>「{item.text}」</p>
              {kongWang && <p className="hint">空亡不为格（仅作提示）</p>}
            </>
          ) : (
            <p className="hint">{`本表未收录「天盘${tianGan} ＋ 地盘${diGan}」这一格`}</p>
          )}
          <p className="hint">
            {joinParts([
              men && `门 ${men}（${menWuXing(men)}）`,
              xing && `星 ${xing}（${starWuXing(xing)}）`,
            ])}
          </p>
        </>
      ) : (
        <Missing parts={[!tianGan && '天盘干', !diGan && '地盘干']} />
      )}
    </Card>
  );
}

/** The centre's stems lodge in this palace. */
function LodgedCard({ item, kongWang }: { item: KeYingItem; kongWang: boolean }) {
  // The stems are read from the key of the entry, because those in `detail.gong` are the palace's
  // own. Its first character is taken as the heaven stem and the second as the earth stem: a key
  // 戊丙 shows 天盘 戊 and 地盘 丙.
  return (
    <Card title="十干克应（寄自中 5）" look="qm-response-lodged">
      <p className="hint">寄自中 5：中宫的天盘干/地盘干寄入本宫，故本宫与坤 2/艮 8 同看两条</p>
      <Stems tian={item.key.charAt(0) || '—'} di={item.key.charAt(1) || '—'}>
        <span className="badge">寄自中5</span>
      </Stems>
      <NameLine item={item} kongWang={kongWang} />
      <p>「{item.text}」</p>
    </Card>
  );
}

function StarDoorCard({ detail }: { detail: PalaceDetail }) {
  const { xing, men, kongWang } = detail.gong;
  const item = keYingHitOf(detail, 'STAR_DOOR', 'self') ?? detail.starDoor;
  // Without both star and door there is no pair, so neither the table nor the elements are
  // consulted.
  if (!xing || !men) {
    return (
      <Card title="星门克应（九星 × 八门）">
        <Missing parts={[!xing && '九星', !men && '八门']} end="，本对不成立" />
      </Card>
    );
  }
  // With an entry the card shows its name and text, or only a hint if both are the same. Without
  // one it says so, carries the note on derived statements and falls back to the elements.
  return (
    <Card title="星门克应（九星 × 八门）" note={!item && QM_PALACE_DERIVED_NOTE}>
      <p>
        <b>{xing}</b> × <b>{men}</b>
        {!item && ' → 表中无此行，按五行生克论'}
      </p>
      {item ? (
        <>
          <NameLine item={item} kongWang={kongWang} />
          {item.text === item.name ? <p className="hint">断语即格局名</p> : <p>「{item.text}」</p>}
        </>
      ) : (
        <p>{starDoorByElements(detail, xing, men)}</p>
      )}
    </Card>
  );
}

function starDoorByElements(detail: PalaceDetail, xing: string, men: string): string {
  const head = `星（${starWuXing(xing)}）与门（${menWuXing(men)}）：`;
  // The edge is looked up from door to star, and the direction is read in that sense. The calls
  // below must therefore name the door first too, although the opening words name the star first.
  const relation = firstItemOf(findEdgeByLabels(detail, men, xing));
  if (!relation) return `${head}本宫无「门 → 星」关系，不作断语`;
  const { type, direction } = relation;
  const chain = wuXingChainOf(type, direction, menWuXing(men), starWuXing(xing));
  const phrase = relPhrase(type, direction, men, xing) + shengSideNote(type, direction);
  // An empty chain is dropped together with its arrow, leaving the opening words and the phrase.
  return head + (chain && `${chain} → `) + phrase;
}

interface GanCardProps {
  title: string;
  /** 八门 or 九星. `part` is the one in this palace. */
  partName: string;
  /**
   * Null if the palace has none. The caller then works out `element` from an empty name, but it is
   * not shown.
   */
  part: string | null;
  element: string;
  item: KeYingItem | undefined;
  detail: PalaceDetail;
}

/** Door or star with the heaven stem. No table covers these pairs. */
function GanCard({ title, partName, part, element, item, detail }: GanCardProps) {
  const { tianGan } = detail.gong;
  // The note appears here only if there is an entry, since otherwise nothing has been derived.
  if (!part || !tianGan) {
    return (
      <Card title={title} note={item && QM_PALACE_DERIVED_NOTE}>
        <Missing parts={[!part && partName, !tianGan && '天盘干']} end="，本对不成立" />
      </Card>
    );
  }
  // Serves both as the text shown and as the label by which the edge is found, so its wording must
  // match the labels of the edges.
  const stem = `天盘${tianGan}`;
  const relation = firstItemOf(findEdgeByLabels(detail, part, stem));
  // Without a relation this stays undefined and the first line ends after the two elements. The
  // text of the entry, or a dash, is shown in either case.
  const chain =
    relation && wuXingChainOf(relation.type, relation.direction, element, ganWuXing(tianGan));
  return (
    <Card title={title} note={QM_PALACE_DERIVED_NOTE}>
      <p>
        <b>{part}</b>（{element}） vs <b>{stem}</b>（{ganWuXing(tianGan)}）
        {relation &&
          `：${chain ? `${chain} → ` : ''}${relPhrase(relation.type, relation.direction, part, stem)}`}
      </p>
      <p>{item?.text || '—'}</p>
      <p className="hint">
        <InfoIcon /> 本对无标准断语表，仅按五行生克给出方向
      </p>
    </Card>
  );
}

/**
 * Patterns of the whole board. They are listed with those of the palace, but get a badge 盘级 that
 * repeats the note as its tooltip.
 */
const BOARD_OMENS: readonly string[] = ['伏吟', '反吟'];

/**
 * The label is printed only if it differs from the type, so a pattern named like its type is not
 * shown twice.
 */
function OmenCard({ detail: { gong: palace, patterns } }: { detail: PalaceDetail }) {
  return (
    <Card title="本宫凶象" look="qm-response-omens">
      {patterns.length > 0 ? (
        <ul>
          {patterns.map(({ type, label, note }) => (
            <li key={label}>
              <span className="badge">{type}</span> {label !== type && <b>{label}</b>}
              {BOARD_OMENS.includes(type) && (
                <span className="badge" title={note}>
                  盘级
                </span>
              )}{' '}
              {note}
            </li>
          ))}
        </ul>
      ) : (
        <p className="hint">无（击刑 / 入墓 / 门迫 / 门制 / 空亡 / 伏吟 / 反吟 均未命中）</p>
      )}
      <p className="hint">{statesOf(palace)}</p>
    </Card>
  );
}

/**
 * Horses are listed by name: 亥 and 巳 give 马星：亥、巳, and an empty list becomes 否. The god is omitted
 * for the centre, even if a flying plate has placed one there.
 */
function statesOf({ gong, kongWang, maXing, isZhiFu, isZhiShi, shen }: QimenPalace): string {
  const is = (holds: boolean) => (holds ? '是' : '否');
  return joinParts([
    `空亡：${is(kongWang)}`,
    `马星：${maXing.join('、') || '否'}`,
    `值符：${is(isZhiFu)}`,
    `值使：${is(isZhiShi)}`,
    gong !== 5 && shen && `八神：${shen}`,
  ]);
}
