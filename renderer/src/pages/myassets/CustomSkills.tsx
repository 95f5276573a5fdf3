/*
 * Shows the skills kept on this computer, with actions to create, edit, use and delete them. The
 * list comes from `useLoaded`, while the only state here is which skill the edit dialog is open
 * for. Using a skill hands it over to the study.
 */
import { errMsg } from '@vondrel/bridge';
import type { CustomSkill } from '@vondrel/bridge';
import { useState } from 'react';
import { useStudyHandOver } from '../../study/handOver/useStudyHandOver';
import { useDialog } from '../../ui/DialogProvider';
import { useLoaded } from '../../ui/useLoaded';
import { CustomSkillCard } from './cards';
import { Section } from './Section';
import { SkillEditDialog } from './SkillEditDialog';

/**
 * A failure counts as an empty list, so the section then shows its text for no skills instead of
 * an error.
 */
const loadCustoms = () => desk.customSkill.list().catch((): CustomSkill[] => []);

/** The skills that the user has written. They need no login. */
export function CustomSkills() {
  const { alert, confirm } = useDialog();
  const { goRunCustomSkill } = useStudyHandOver();
  const skills = useLoaded(loadCustoms, ['customSkills']);
  // Null means that the dialog is closed, 'new' that it starts empty, and a skill that it edits
  // this one. The dialog itself gets null for a new skill.
  const [edited, setEdited] = useState<CustomSkill | 'new' | null>(null);

  const removeCustomSkill = async (skill: CustomSkill) => {
    const question = `确定删除自建技能「${skill.name}」？\n\n删除后本机不再保留该技能内容，无法恢复。`;
    // Deleting can't be undone, so nothing happens before the user agrees. If the removal fails,
    // they are told why.
    if (!(await confirm(question, '删除技能'))) return;
    try {
      await desk.customSkill.remove(skill.id);
    } catch (error) {
      await alert(errMsg(error), '删除失败');
    }
  };

  // Only hides the section until the first result. An empty array is truthy, so a user without
  // skills still gets the section and its button.
  if (!skills) return null;
  return (
    <>
      <Section
        title="自建技能"
        count={`${skills.length} 项`}
        isWide
        note={
          <span
            className="hint"
            title="自建技能只存在本机：运行时不作为「技能」提交，正文直接作为提示内容随提问带给 AI"
          >
            本地私有
          </span>
        }
        tools={
          <button
            type="button"
            className="btn"
            title="新建一个只在本机使用的技能：填写标题、描述、分类与技能内容（纯文本 / Markdown）"
            onClick={() => setEdited('new')}
          >
            ＋ 新建自建技能
          </button>
        }
        empty="暂无自建技能 —— 把你的分析套路写成技能（标题 / 描述 / 分类 / 内容），在 AI 研习中绑定即可让 AI 按这套流程作答；内容只存本机"
      >
        {skills.map((skill) => (
          <CustomSkillCard
            key={skill.id}
            skill={skill}
            onUse={() => goRunCustomSkill(skill)}
            onEdit={() => setEdited(skill)}
            onDelete={() => void removeCustomSkill(skill)}
          />
        ))}
      </Section>
      {edited && (
        <SkillEditDialog
          editing={edited === 'new' ? null : edited}
          onClose={() => setEdited(null)}
        />
      )}
    </>
  );
}
