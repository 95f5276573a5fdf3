/*
 * Draws the cards for owned books, entry packs and skills, and for the skills that the user wrote.
 * Each card hands its cover, note and buttons to CardFrame, which fixes their order and puts the
 * title on the whole card as a tooltip. The cards hold no state: a click goes straight to the
 * callbacks of the parent.
 */
import type { CustomSkill } from '@vondrel/bridge';
import type { ReactNode } from 'react';
import { BookCover } from '../../ui/covers/BookCover';
import { SkillCover } from '../../ui/covers/SkillCover';
import { customSkillCategoryLabel } from '../../study/materials/customSkill';
import type { OwnedAsset } from './useMyAssets';

interface CardFrameProps {
  title: string;
  cover: ReactNode;
  /** Shown below the cover. */
  note?: ReactNode;
  /** The buttons. */
  children: ReactNode;
}

/**
 * A button's own title takes precedence over the card's while the pointer is on it, so the buttons
 * can explain their action without losing the card's tooltip elsewhere.
 */
function CardFrame({ title, cover, note, children }: CardFrameProps) {
  return (
    <article className="own-card" title={title}>
      {cover}
      {note}
      <div className="own-buttons">{children}</div>
    </article>
  );
}

interface AssetCardProps {
  row: OwnedAsset;
  onUse: (row: OwnedAsset) => void;
}

/**
 * The line break shows in the tooltip: name "A" with subtitle "B" gives two lines, and without a
 * subtitle only "A" is left.
 */
const titleOf = ({ name, subtitle }: OwnedAsset) => (subtitle ? `${name}\n${subtitle}` : name);

export function BookCard({ row, onUse }: AssetCardProps) {
  return (
    <CardFrame
      title={titleOf(row)}
      cover={<BookCover assetType="BOOK" assetId={row.assetId} name={row.name} />}
    >
      <button
        type="button"
        className="btn"
        title="打开书阅读器，阅读该书完整正文"
        onClick={() => onUse(row)}
      >
        阅读
      </button>
    </CardFrame>
  );
}

/**
 * An entry pack has no text to read as a whole, so its button leads to a study instead of the
 * reader, and both the tooltip and the badge say why.
 */
export function EntryCard({ row, onUse }: AssetCardProps) {
  return (
    <CardFrame
      title={`${titleOf(row)} · 词条包无正文（不提供整本阅读）；其词条可在知识库阅读`}
      cover={<BookCover assetType="ENTRY" assetId={row.assetId} name={row.name} />}
      note={
        <span className="badge" title="没有正文（不提供整本阅读）">
          无正文 · 词条可读
        </span>
      }
    >
      <button
        type="button"
        className="btn"
        title="进入 AI 研习并引用该词条包（词条包的唯一用途：AI 注入）"
        onClick={() => onUse(row)}
      >
        去研习
      </button>
    </CardFrame>
  );
}

export function SkillCard({ row, onUse }: AssetCardProps) {
  // A missing minCharts counts as 0, which drops the badge and the hints about binding. With 1 the
  // badge asks for one chart and its tooltip says 单盘; with 2 or more the tooltip says 双盘.
  const { assetId, name, intro, subtitle, minCharts = 0 } = row;
  const needs = minCharts > 0;
  return (
    <CardFrame
      title={needs ? `${name} · 运行需 ${minCharts} 张命盘` : name}
      cover={<SkillCover assetId={assetId} name={name} intro={intro} subtitle={subtitle} />}
      note={
        needs && (
          <span
            className="badge"
            title={`该技能按${minCharts > 1 ? '双' : '单'}盘运行：进入研习后需先绑定对应数量的案例，否则无法运行`}
          >
            需 {minCharts} 张命盘
          </span>
        )
      }
    >
      <button
        type="button"
        className="btn"
        title={
          needs
            ? `进入 AI 研习并绑定该技能（记得先绑定 ${minCharts} 个案例：技能不会自行排盘）`
            : '进入 AI 研习并绑定该技能：回答按此方法论流程分析'
        }
        onClick={() => onUse(row)}
      >
        去研习
      </button>
    </CardFrame>
  );
}

interface CustomSkillCardProps {
  skill: CustomSkill;
  onUse: () => void;
  onEdit: () => void;
  onDelete: () => void;
}

/**
 * Unlike the other cards, its callbacks take no argument, so the parent must bind them to this
 * skill.
 */
export function CustomSkillCard({ skill, onUse, onEdit, onDelete }: CustomSkillCardProps) {
  const { id, name, subtitle, category, content } = skill;
  // Counts the raw content in UTF-16 units, including spaces, line breaks and Markdown signs. The
  // tooltip and the facts line share this text.
  const facts = `${customSkillCategoryLabel(category)} · ${content.length} 字`;
  return (
    <CardFrame
      title={`${name} · 自建技能 · 分类 ${facts}\n只存本机，用到时随提问带给 AI`}
      cover={<SkillCover assetId={`CUSTOM:${id}`} name={name} intro={subtitle || content} />}
      note={
        <p className="own-facts">
          <span className="badge badge-brand" title="自建技能：内容只存在本机">
            自建
          </span>
          <span title="自建技能目前只用单盘盘面信息：研习时需绑定 1 个案例才能运行">
            {facts} · 需 1 张命盘
          </span>
        </p>
      }
    >
      <button
        type="button"
        className="btn"
        title="进入 AI 研习并绑定该技能（记得先绑定 1 个案例：技能不会自行排盘）"
        onClick={onUse}
      >
        去研习
      </button>
      <button
        type="button"
        className="link"
        title="编辑标题 / 描述 / 分类 / 技能内容"
        onClick={onEdit}
      >
        编辑
      </button>
      <button
        type="button"
        className="link link-danger"
        title="删除该自建技能（本机内容，删除后无法恢复）"
        onClick={onDelete}
      >
        删除
      </button>
    </CardFrame>
  );
}
