import { formatAskTime, type QimenTab, resolveQimenZiShi } from '@vondrel/qimen';
import { useState } from 'react';
import { useApp } from '../../app';
import { CaseCategoryField } from '../../archive/cases/CaseCategoryField';
import { useCategoryChoice } from '../../archive/cases/useCategoryChoice';
import { BirthTimePicker } from '../../archive/time/BirthTimePicker';
import { resolveAskTime } from '../../birth/askTime';
import { stateFromDate } from '../../birth/birthTime';
import { toSolar } from '../../birth/toSolar';
import { useOneAtATime } from '../../lib/useOneAtATime';
import type { Settings } from '../../settings/types';
import { DialogButtons } from '../../ui/DialogButtons';
import { FormRow } from '../../ui/FormRow';
import { ClockIcon } from '../../ui/icons';
import { Modal } from '../../ui/Modal';
import { Tabs } from '../../ui/Tabs';
import '../../ui/dialogs.css';
import './addDialog.css';

interface AddQimenDialogProps {
  onClose: () => void;
  onCreate: (asked: Pick<QimenTab, 'askTime' | 'question' | 'category' | 'gender'>) => void;
}

const GENDERS = [
  { key: 'none', label: '不填' },
  { key: 'male', label: '男' },
  { key: 'female', label: '女' },
] as const;

/** Asks for the time and the question of a new board. */
export function AddQimenDialog({ onClose, onCreate }: AddQimenDialogProps) {
  const settings = useApp((app) => app.settings);
  const [time, setTime] = useState(() => stateFromDate(new Date()));
  const [question, setQuestion] = useState('');
  const category = useCategoryChoice();
  const [gender, setGender] = useState<(typeof GENDERS)[number]['key']>('none');
  const [refusal, setRefusal] = useState<{ text: string } | null>(null);
  const resolved = resolveAskTime(time, resolveQimenZiShi(settings).value);
  const runOne = useOneAtATime();

  const create = () =>
    runOne(async () => {
      if (!resolved.ok) return setRefusal({ text: resolved.error });
      const moment = toSolar(resolved.value);
      if (!moment) return setRefusal({ text: '起局时刻无效，请检查日期与时间' });
      const filedUnder = await category.settle();
      if (filedUnder === undefined) return;
      onCreate({
        askTime: formatAskTime(moment),
        question: question.trim(),
        category: filedUnder.trim(),
        ...(gender !== 'none' && { gender }),
      });
    });

  const footer = <DialogButtons ok="创建页签" onOk={create} onCancel={onClose} />;
  return (
    <Modal title="添加奇门盘" width={712} onClose={onClose} footer={footer}>
      <div className="qm-add">
        <BirthTimePicker
          label="起局时刻"
          value={time}
          refusal={refusal}
          onChange={(state) => {
            setTime(state);
            setRefusal(null);
          }}
          timeActions={
            <button
              type="button"
              className="btn"
              title="取当前时刻"
              onClick={() => setTime(stateFromDate(new Date()))}
            >
              <ClockIcon />
              现在
            </button>
          }
        />
        {resolved.ok && resolved.value.hour === 23 && (
          <p className="hint">{lateHourHint(settings)}</p>
        )}
        <FormRow label="所问之事">
          <input
            className="field"
            aria-label="所问之事"
            placeholder="如：求财（可空；页签标题只取前 4 字，悬停看全文）"
            value={question}
            onChange={(event) => setQuestion(event.target.value)}
            onKeyDown={(event) => {
              if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
              event.preventDefault();
              void create();
            }}
          />
        </FormRow>
        <CaseCategoryField choice={category} />
        <FormRow label="性别">
          <Tabs items={GENDERS} active={gender} onPick={setGender} label="性别" />
        </FormRow>
        {refusal && (
          <p className="dialog-error" role="alert">
            {refusal.text}
          </p>
        )}
      </div>
    </Modal>
  );
}

/** 晚子时: says whether the hour before midnight counts as the current day or the next. */
function lateHourHint(settings: Settings): string {
  const { value, source } = resolveQimenZiShi(settings);
  const rule = value === 'currentDay' ? '视为当日' : '视为次日';
  const origin = source === 'qimen' ? '奇门已单独指定' : '奇门未指定，用缺省「视为次日」';
  return `23 时起为子时：按当前设置「晚子时(23-24点) = ${rule}」起局（设置 → 奇门 → 基础设置 → 晚子时(23-24点)，${origin}）`;
}
