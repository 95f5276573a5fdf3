/*
 * Shows a product in a dialog, with its cover, tags, introduction and, for a book, the table of
 * contents. The asset type selects which actions the footer offers; each passes the row to a
 * callback of the caller, which does the actual opening.
 */
import type { AssetProduct, AssetType } from '@vondrel/bridge';
import { Markdown } from '../../answers/markdown/Markdown';
import { BookCover } from '../../ui/covers/BookCover';
import { kindWord } from '../../ui/covers/coverColor';
import { SkillCover } from '../../ui/covers/SkillCover';
import { Modal } from '../../ui/Modal';
import { BookToc } from './BookToc';
import { categoryLabel, KINDS } from './kinds';

/**
 * Neither onStudy nor onRead is followed by onClose here, so the caller decides whether the dialog
 * stays open.
 */
interface AssetDetailDialogProps {
  row: AssetProduct;
  onClose: () => void;
  onStudy: (row: AssetProduct) => void;
  /**
   * Called for books and for packs alike, so the receiver must look at the asset type to choose
   * where to read.
   */
  onRead: (row: AssetProduct) => void;
}

/** One item in full, with what can be done with it. */
export function AssetDetailDialog({ row, onClose, onStudy, onRead }: AssetDetailDialogProps) {
  const { assetType, assetId, name, subtitle, intro } = row;
  const category = categoryLabel(row);
  // A book can only be read, a pack can be studied or read, and the rest can only be studied. A
  // new asset type would therefore get the study action with the wording for a skill, and the
  // skill cover.
  const isBook = assetType === 'BOOK';
  const isPack = assetType === 'ENTRY';
  // The title falls back to 资产详情 when KINDS has no entry for the type; the cast alone does not
  // guarantee one.
  return (
    <Modal
      title={`${KINDS[assetType as AssetType]?.label ?? '资产'}详情`}
      width={600}
      onClose={onClose}
      footer={
        <div className="asset-ways">
          {!isBook && (
            <Way
              text={isPack ? '进入 AI 研习并引用该词条包' : '在 AI 研习会话中启用该技能'}
              label="去研习"
              onClick={() => onStudy(row)}
            />
          )}
          {isBook && (
            <Way
              text="打开书阅读器阅读完整正文（支持续读与摘录；内容包未下载时先在阅读器内引导下载）"
              label="去阅读"
              title="打开书阅读器，阅读该书完整正文"
              onClick={() => onRead(row)}
            />
          )}
          {isPack && (
            <Way
              text="在知识库「我的词条」中逐条阅读该词条包（词条可读；无正文，不提供整本阅读）"
              label="去阅读"
              title="前往知识库「我的词条」，逐条阅读该词条包"
              onClick={() => onRead(row)}
            />
          )}
          <button type="button" className="btn" onClick={onClose}>
            关闭
          </button>
        </div>
      }
    >
      <header className="asset-head">
        {isBook || isPack ? (
          <BookCover assetType={assetType} assetId={assetId} name={name} hasWholeTitle />
        ) : (
          <SkillCover assetId={assetId} name={name} isPlain />
        )}
        <div>
          <h3 className="selectable">{name}</h3>
          <p className="asset-tags">
            <span className="badge badge-brand" title={`分类：${category}`}>
              {category}
            </span>
            <span className="badge selectable">
              Vondrel · {kindWord(assetType)} · 编号 {assetId}
            </span>
          </p>
          {subtitle && <p className="selectable">{subtitle}</p>}
        </div>
      </header>
      {intro && (
        <section className="asset-part">
          <h3>内容简介</h3>
          <Markdown text={intro} />
        </section>
      )}
      {isBook && <BookToc key={assetId} assetId={assetId} />}
    </Modal>
  );
}

/**
 * Here text is the visible explanation above the button, and title is an optional tooltip on the
 * button itself.
 */
interface WayProps {
  text: string;
  label: string;
  title?: string;
  onClick: () => void;
}

function Way({ text, label, title, onClick }: WayProps) {
  return (
    <div>
      <p className="hint">{text}</p>
      <button type="button" className="btn btn-primary" title={title} onClick={onClick}>
        {label}
      </button>
    </div>
  );
}
