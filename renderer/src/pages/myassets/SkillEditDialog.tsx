/*
 * Edits one of the user's own skills, or writes a new one, in a modal form. The texts live in a
 * draft from useDialogDraft, filled first by textsOf, and the inputs write to it through change.
 * Saving validates, then updates or creates the skill through the desk bridge, and closes the
 * dialog only after that succeeds. The chosen category also drives WhatAiSees, which tells the
 * user what chart data a run will include.
 */
import { errMsg } from '@vondrel/bridge';
import type { CustomSkill } from '@vondrel/bridge';
import { type ReactNode, useState } from 'react';
import { useDialogDraft } from '../../lib/useDialogDraft';
import { Seg } from '../../settings/controls/Seg';
import {
  CUSTOM_SKILL_CATEGORIES,
  CUSTOM_SKILL_MAX_CHARS,
  CUSTOM_SKILL_MAX_NAME,
  CUSTOM_SKILL_MAX_SUBTITLE,
  customSkillCategoryLabel,
  customSkillOverLimit,
  normalizeCustomSkillCategory,
  validateCustomSkill,
} from '../../study/materials/customSkill';
import { DialogButtons } from '../../ui/DialogButtons';
import { useDialog } from '../../ui/DialogProvider';
import { BulbIcon, CheckIcon, CloseIcon } from '../../ui/icons';
import { Modal } from '../../ui/Modal';
import { TextArea } from '../../ui/TextArea';

interface SkillEditDialogProps {
  /** Null for a new skill. */
  editing: CustomSkill | null;
  onClose: () => void;
}

/**
 * Seg is given value and text pairs, so the key and label of each category are renamed once here.
 */
const CATEGORIES = CUSTOM_SKILL_CATEGORIES.map(({ key, label }) => ({ value: key, text: label }));

const CONTENT_HINT = `写清“怎么分析”：步骤、判断依据、输出格式都写在这里。
支持 Markdown 语法（# 标题、- 列表、**加粗**），运行时原样注入给 AI。

例如：
# 分析流程
1. 先看夫妻宫星曜与四化…
2. 再结合大限流年…`;

/**
 * Gives the form its starting texts. A null skill yields blank fields, and its category goes
 * through normalizeCustomSkillCategory as undefined, so that function also picks the category of a
 * new skill.
 */
const textsOf = (skill: CustomSkill | null) => ({
  name: skill?.name ?? '',
  subtitle: skill?.subtitle ?? '',
  category: normalizeCustomSkillCategory(skill?.category),
  content: skill?.content ?? '',
});

/** Writes a skill of the user's own. */
export function SkillEditDialog({ editing, onClose }: SkillEditDialogProps) {
  const { confirm } = useDialog();
  // Separates the drafts of different skills. A skill with id 7 and createTime 1000 gets "skill 7
  // 1000", so an id that comes back with another createTime doesn't share its draft. All new
  // skills share one key.
  const draftKey = editing ? `skill ${editing.id} ${editing.createTime}` : 'skill ';
  const [texts, setTexts, isChanged] = useDialogDraft(draftKey, () => textsOf(editing));
  const [isSaving, setSaving] = useState(false);
  const [error, setError] = useState('');
  const { name, subtitle, category, content } = texts;
  // Merges one field into the texts of the current render. Two calls in the same event would both
  // start from the old texts, and the second would undo the first, so fields that change together
  // belong in one call.
  const change = (part: Partial<typeof texts>) => setTexts({ ...texts, ...part });
  // The text area has no maxLength, so content may grow past the limit. The counter then marks it
  // and the save button is disabled, but nothing the user pasted is cut off.
  const isTooLong = customSkillOverLimit(content);

  /**
   * Escape, the close button or a click outside may be a slip, so this asks before text is lost.
   */
  const leave = async () => {
    // While a save is running its outcome decides: it either closes the dialog or shows an error.
    if (isSaving) return;
    // An unchanged draft closes at once, because confirm is then not even called. The Cancel
    // button calls onClose directly and doesn't ask.
    if (!isChanged || (await confirm('放弃尚未保存的内容？', '自建技能'))) onClose();
  };

  const save = async () => {
    // The same result is the message and the verdict: a falsy refusal removes an earlier error and
    // lets the save go on, any other is shown and stops it before the bridge is called.
    const refusal = validateCustomSkill(name, subtitle, content);
    setError(refusal);
    if (refusal) return;
    setSaving(true);
    // Kept as a tuple so that it can be spread into the positional parameters of both update and
    // create. Name and subtitle are trimmed, while the content is stored exactly as typed.
    const values = [name.trim(), subtitle.trim(), category, content] as const;
    try {
      // Saved as a new skill if this one was deleted meanwhile.
      const updated = editing && (await desk.customSkill.update(editing.id, ...values));
      // updated is falsy in two cases: editing is null, so update was never called, or update
      // found nothing to change. Both end in create.
      if (!updated) await desk.customSkill.create(...values);
      onClose();
    } catch (failure) {
      // The dialog stays open with its texts, so the user can try again. Only this path resets
      // isSaving, as success closes the dialog.
      setError(errMsg(failure));
      setSaving(false);
    }
  };

  return (
    <Modal
      title={editing ? '编辑自建技能' : '新建自建技能'}
      width={620}
      keepsEntries
      onClose={() => void leave()}
      footer={
        <>
          {error && (
            <p className="skill-error" role="alert">
              {error}
            </p>
          )}
          <DialogButtons
            ok={isSaving ? '保存中…' : editing ? '保存修改' : '保存技能'}
            onOk={save}
            okDisabled={isSaving || isTooLong}
            onCancel={onClose}
            cancelDisabled={isSaving}
          />
        </>
      }
    >
      <div className="skill-form">
        <p className="hint">
          自建技能<b>只存在本机</b>
          ：运行时不作为“技能”提交，正文直接作为提示内容随提问带给 AI。
        </p>
        <Field label="标题" isRequired length={name.length} max={CUSTOM_SKILL_MAX_NAME}>
          <input
            className="field"
            maxLength={CUSTOM_SKILL_MAX_NAME}
            placeholder="如：三合派看婚姻应期"
            value={name}
            onChange={(event) => change({ name: event.target.value })}
          />
        </Field>
        <Field label="描述" length={subtitle.length} max={CUSTOM_SKILL_MAX_SUBTITLE}>
          <input
            className="field"
            maxLength={CUSTOM_SKILL_MAX_SUBTITLE}
            placeholder="一句话说明这个技能做什么（列表卡片副标题）"
            value={subtitle}
            onChange={(event) => change({ subtitle: event.target.value })}
          />
        </Field>
        <div className="skill-field">
          <span className="skill-label">
            分类 <i>*</i>
          </span>
          <Seg
            label="分类"
            options={CATEGORIES}
            value={category}
            onPick={(next) => change({ category: next })}
          />
          <p className="hint">分类决定运行时按哪套盘面口径校验（单盘）</p>
        </div>
        <Field label="技能内容" isRequired length={content.length} max={CUSTOM_SKILL_MAX_CHARS}>
          <TextArea
            className="field"
            rows={10}
            placeholder={CONTENT_HINT}
            value={content}
            onChange={(event) => change({ content: event.target.value })}
          />
        </Field>
        <WhatAiSees category={category} />
      </div>
    </Modal>
  );
}

interface FieldProps {
  label: string;
  isRequired?: boolean;
  length: number;
  max: number;
  children: ReactNode;
}

/**
 * Wraps a control in its label, so a click on the caption focuses it. The counter gets the warning
 * class only above max: 20/20 is still plain, 21/20 is marked. Both length and an input's
 * maxLength count UTF-16 units, so they agree.
 */
function Field({ label, isRequired, length, max, children }: FieldProps) {
  return (
    <label className="skill-field">
      <span className="skill-label">
        {label} {isRequired && <i>*</i>}
        <small className={length > max ? 'skill-over' : undefined}>
          {length}/{max}
        </small>
      </span>
      {children}
    </label>
  );
}

/**
 * Only BAZI has its own description of the chart data. Every other category gets the second text,
 * so a new category needs a branch here.
 */
function WhatAiSees({ category }: { category: string }) {
  return (
    <section className="skill-sees">
      <h3>
        <BulbIcon /> 这个技能运行时，AI 能看到什么？
      </h3>
      <ul>
        <li>
          <CheckIcon /> <b>当前盘面信息</b>（命盘全文 + 结构化事实）
          <p>
            {category === 'BAZI'
              ? '八字：四柱干支、五行、十神、大运等；研习时绑定的案例会随提问一并注入'
              : '紫微：十二宫星曜、生年四化、大限流年、命主身主等；研习时绑定的案例会随提问一并注入'}
          </p>
        </li>
        <li>
          <CheckIcon /> <b>你写的技能正文</b>
          <p>上面「技能内容」会完整注入给 AI，作为这次分析的方法论</p>
        </li>
        <li>
          <CloseIcon /> <b>暂时用不了</b>
          <p>
            参考书 / 知识库词条、合盘（双盘）、联网与外部数据 —— 自建技能目前只有
            {customSkillCategoryLabel(category)}单盘信息
          </p>
        </li>
      </ul>
      <p>技能不会自行排盘：研习时需先绑定案例（至少 1 张盘），否则本次运行会被拦下。</p>
    </section>
  );
}
