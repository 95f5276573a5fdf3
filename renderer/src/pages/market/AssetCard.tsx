/*
 * Renders one product of the market as a card with cover, badges and, for packs and skills, a
 * button to study it. The asset type decides the layout, and both the cover and the button hand
 * the whole row back to the caller.
 */
import type { AssetProduct } from '@vondrel/bridge';
import { BookCover } from '../../ui/covers/BookCover';
import { SkillCover } from '../../ui/covers/SkillCover';
import { categoryLabel } from './kinds';

/**
 * The card keeps no state; opening the details or the study is left to these callbacks.
 */
interface AssetCardProps {
  row: AssetProduct;
  onDetail: (row: AssetProduct) => void;
  onStudy: (row: AssetProduct) => void;
}

/**
 * One item of the shelf. A book has no button here, because its details offer the ways to read it.
 */
export function AssetCard({ row, onDetail, onStudy }: AssetCardProps) {
  const { assetType, assetId, name, intro, subtitle, entryCount } = row;
  const category = categoryLabel(row);
  // A pack gets badges about its entries. Its count is tested by type and not by truth, so a count
  // of 0 is still shown, while a missing one leaves the badge out.
  const isPack = assetType === 'ENTRY';
  // SkillCover handles the click and receives the subtitle itself, so a skill needs neither the
  // wrapping button nor the separate subtitle paragraph. Types other than SKILL, packs included,
  // use BookCover.
  const isSkill = assetType === 'SKILL';
  return (
    <article className="asset-card">
      {isSkill ? (
        <SkillCover
          assetId={assetId}
          name={name}
          intro={intro}
          subtitle={subtitle}
          onClick={() => onDetail(row)}
        />
      ) : (
        <button
          type="button"
          className="asset-cover"
          title={`${name}${subtitle ? `\n${subtitle}` : ''}（点击查看详情）`}
          onClick={() => onDetail(row)}
        >
          <BookCover assetType={assetType} assetId={assetId} name={name} hint="查看详情" />
        </button>
      )}
      <p className="asset-tags">
        <span className="badge" title={`分类：${category}`}>
          {category}
        </span>
        {isPack && typeof entryCount === 'number' && (
          <span
            className="badge"
            title={`本包收录 ${entryCount} 条词条，可在知识库「我的词条」里逐条阅读`}
          >
            词条 {entryCount} 条
          </span>
        )}
        {isPack && (
          <span
            className="badge"
            title="词条包只有词条，没有正文，不提供整本阅读；词条在知识库「我的词条」里阅读"
          >
            无正文 · 词条可读
          </span>
        )}
      </p>
      {!isSkill && subtitle && (
        <p className="asset-subtitle" title={subtitle}>
          {subtitle}
        </p>
      )}
      {(isPack || isSkill) && (
        <button
          type="button"
          className="btn"
          title={
            isPack
              ? '进入 AI 研习并引用该词条包（词条包的唯一用途就是 AI 注入）'
              : '进入 AI 研习并绑定该技能：回答按此方法论流程分析'
          }
          onClick={() => onStudy(row)}
        >
          去研习
        </button>
      )}
    </article>
  );
}
