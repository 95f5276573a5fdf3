import { PageLink, useApp } from '../../app';
import { EmptyState, LoadingState } from '../../ui/EmptyState';
import { BookIcon, CheckIcon, PencilIcon, SettingsIcon } from '../../ui/icons';
import { Modal } from '../../ui/Modal';
import { customSkillIdOfAssetId, toCustomSkillAssetRow } from './customSkill';
import { hasBook, MAX_REF_BOOKS, toggleRefBook } from './refBooks';
import { PickerRow, StudyAssetPicker } from './StudyAssetPicker';
import type { AssetRow } from './studyAssetGroup';
import type { MaterialChoice, SkillChoice } from './useMaterialChoice';
import type { StudyCatalogue } from './useStudyCatalogue';

interface PickerProps {
  catalogue: StudyCatalogue;
  choice: MaterialChoice;
  /**
   * Set beside a board. The chart is given there, so the number of charts that a skill needs is not
   * shown.
   */
  isNarrow: boolean;
  onClose: () => void;
}

/** Selects several books, so it stays open after a choice. */
export function BookPicker({ catalogue, choice, isNarrow, onClose }: PickerProps) {
  const { books, setBooks } = choice;
  return (
    <Modal
      title={`选择参考书（可多选 · 最多 ${MAX_REF_BOOKS} 本 · 已选 ${books.length}/${MAX_REF_BOOKS}）`}
      width={420}
      onClose={onClose}
      footer={
        <button type="button" className="btn btn-primary" onClick={onClose}>
          完成
        </button>
      }
    >
      <StudyAssetPicker
        rows={catalogue.books}
        searchPlaceholder="搜索书籍 / 词条包名称"
        empty={
          <NothingThere isRead={catalogue.isRead} text={isNarrow ? '暂无可选参考书' : NO_PACKS} />
        }
        renderRow={({ assetId, name }) => {
          const isChosen = hasBook(books, assetId);
          const isFull = !isChosen && books.length >= MAX_REF_BOOKS;
          return (
            <PickerRow
              key={assetId}
              sign={<BookIcon />}
              name={name}
              note={
                isChosen ? CHOSEN_BOOK : isFull ? '已满 4 本，先移除一本再添加' : '设为参考书目'
              }
              isChosen={isChosen}
              isFull={isFull}
              onPick={() => setBooks(toggleRefBook(books, { assetId, name }))}
            />
          );
        }}
      />
    </Modal>
  );
}

const NO_PACKS =
  '暂无可引用的词条包 —— 书籍不参与 AI 注入，请到「资源市场」的「AI注入」里查看词条包';
const CHOSEN_BOOK = (
  <>
    <CheckIcon /> 已选（再点取消）
  </>
);
const CHOSEN = (
  <>
    <CheckIcon /> 已绑定（再点解绑）
  </>
);

/** Selects one skill: of the service, or one of the user's own. */
export function SkillPicker({ catalogue, choice, isNarrow, onClose }: PickerProps) {
  const { skillChoice, setSkillChoice } = choice;
  const { skills, customSkills = [] } = catalogue;
  const rows: AssetRow[] = [...skills, ...customSkills.map(toCustomSkillAssetRow)];
  return (
    <Modal title="选择技能（叠加到本次研习）" width={420} onClose={onClose}>
      <StudyAssetPicker
        rows={rows}
        searchPlaceholder="搜索技能名称"
        empty={<NothingThere isRead={catalogue.isRead} text="暂无可用的官方技能" />}
        renderRow={({ assetId, name }) => {
          const ownId = customSkillIdOfAssetId(assetId);
          const custom = customSkills.find(({ id }) => id === ownId);
          const next: SkillChoice = custom ? { custom: custom.id } : { official: assetId };
          const isChosen = JSON.stringify(next) === JSON.stringify(skillChoice);
          const offer =
            custom === undefined
              ? '绑定：提问将按该技能流程分析'
              : `绑定：把技能正文带入每次提问${isNarrow ? '' : '（需 1 张命盘）'}`;
          return (
            <PickerRow
              key={assetId}
              sign={custom === undefined ? <SettingsIcon /> : <PencilIcon />}
              name={name}
              note={isChosen ? CHOSEN : offer}
              isChosen={isChosen}
              onPick={() => {
                setSkillChoice(isChosen ? null : next);
                onClose();
              }}
            />
          );
        }}
      />
    </Modal>
  );
}

function NothingThere({ isRead, text }: { isRead: boolean; text: string }) {
  const isMainWindow = useApp((app) => app.isMainWindow);
  if (!isRead) return <LoadingState />;
  return (
    <EmptyState text={text}>
      {isMainWindow && <PageLink page="market">去资源市场</PageLink>}
    </EmptyState>
  );
}
