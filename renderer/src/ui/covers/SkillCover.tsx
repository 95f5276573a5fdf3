import type { CSSProperties } from 'react';
import { coverColor } from './coverColor';
import { plainMd } from './plainMd';
import './covers.css';

interface SkillCoverProps {
  assetId: string;
  name: string;
  /** Markdown. The subtitle is used only if this is missing, not if it is empty. */
  intro?: string | null;
  subtitle?: string | null;
  /** Leaves out the description, if it is shown beside the cover. */
  isPlain?: boolean;
  /** If set, the cover is a button. */
  onClick?: () => void;
}

/** The cover of a skill: a card with its description. */
export function SkillCover(props: SkillCoverProps) {
  const { assetId, name, intro, subtitle, isPlain = false, onClick } = props;
  const text = typeof intro === 'string' ? plainMd(intro) : (subtitle ?? '');
  const style = { '--cover': coverColor(`SKILL:${assetId}`) } as CSSProperties;
  const content = (
    <>
      <span className="cover-kind">Vondrel · 技法</span>
      {!isPlain && <span className="cover-text">{text || '（技能简介整理中）'}</span>}
      <span className="cover-name">{name}</span>
    </>
  );
  if (!onClick) {
    return (
      <span className="cover cover-skill" style={style} title={name}>
        {content}
      </span>
    );
  }
  return (
    <button
      type="button"
      className="cover cover-skill"
      style={style}
      title={`${name}${text && `\n${text}`}（点击查看详情）`}
      onClick={onClick}
    >
      {content}
    </button>
  );
}
