import { useActions, useReadApp } from '../../app';
import { readSetting, storedFlag } from '../../settings/table';
import { useDialog } from '../../ui/DialogProvider';

const NOTE_REF_CONSENT_TEXT = `开启后，你勾选的命盘批注会随本次提问一起发送到云端模型。

· 批注部分：只发批注文字与时间（不含档案备注、联系方式）
· 批注脱敏：批注正文里，所问的人的姓名替换为「档案A/档案B」，其他人的名字照原样发送；手机号/微信/QQ/邮箱在上传前被打码
· 同一次请求还会带上该盘/该批盘的排盘事实与你给案例起的名字（与平时问答一致）
· 用途：仅用于生成这一次回答
· 范围：只有你主动勾选的批注才会发送；不勾选则批注永不出本机

可随时在「设置 → AI 通道」撤回本授权。`;

/**
 * Asks for permission to send notes with questions, until the user agrees. Resolves to true if
 * notes may be sent.
 */
export function useNoteRefConsent(): () => Promise<boolean> {
  const readApp = useReadApp();
  const { setSettingValue } = useActions();
  const { confirm } = useDialog();
  return async () => {
    if (readSetting(readApp().settings, 'ai.noteRef.consent')) return true;
    const agreed = await confirm(NOTE_REF_CONSENT_TEXT, '引用批注需要你的授权');
    if (agreed) setSettingValue('ai.noteRef.consent', storedFlag(true));
    return agreed;
  };
}
