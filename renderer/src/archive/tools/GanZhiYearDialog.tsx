/*
 * Lists the years near the present that have a chosen stem, branch or both. The dialog holds the
 * two choices and keeps them a legal pair, while `Years` computes the rows anew on each render.
 * With neither chosen, a request to pick one takes the place of the list.
 */
import { LunarUtil } from '@vondrel/engine';
import { useState } from 'react';
import { legalZhiOf } from '../../birth/birthLabels';
import { useClock } from '../../lib/useClock';
import { Modal } from '../../ui/Modal';
import { YEAR_SPAN_BACK, YEAR_SPAN_FORWARD, yearsOfGanZhi } from './ganZhiYears';
import { SelectField } from './SelectField';
import './GanZhiYearDialog.css';

const STEMS = LunarUtil.GAN.slice(1);

/** 干支反推: lists the years with a stem, a branch or both. */
export function GanZhiYearDialog({ onClose }: { onClose: () => void }) {
  // The range in the hint and the ages in the list both start from this one value, so they agree.
  const currentYear = useClock(() => new Date().getFullYear());
  const [{ gan, zhi }, setChosen] = useState({ gan: '甲', zhi: '子' });
  // Only branches that go with the stem are offered, so choosing a branch needs no further check.
  const branches = legalZhiOf(gan).map(({ name }) => name);

  const chooseStem = (stem: string) => {
    const legal = legalZhiOf(stem).map(({ name }) => name);
    // An empty branch stays empty and a legal one is kept. Otherwise the first legal one is taken:
    // going from 甲子 to the stem 乙 drops 子, which never occurs with 乙. Stem and branch are set
    // together, so no render shows an illegal pair.
    setChosen({ gan: stem, zhi: !zhi || legal.includes(zhi) ? zhi : (legal[0] ?? '') });
  };
  const footer = (
    <button type="button" className="btn" onClick={onClose}>
      关闭
    </button>
  );
  return (
    <Modal title="干支反推年份" width={460} keepsEntries onClose={onClose} footer={footer}>
      <div className="ganzhi">
        <p className="hint">
          输入年份的干支，列出对应的全部公历年份，以及各年到今年的年龄。干支 60
          年一循环，同一干支会对应多个年份。
        </p>
        <div className="ganzhi-fields">
          <SelectField label="天干" value={gan} names={STEMS} empty="不限" onChange={chooseStem} />
          <SelectField
            label="地支"
            value={zhi}
            names={branches}
            empty="不限"
            onChange={(branch) => setChosen({ gan, zhi: branch })}
          />
        </div>
        <p className="hint">
          {`范围：${currentYear - YEAR_SPAN_BACK} – ${currentYear + YEAR_SPAN_FORWARD} 年（近 ${YEAR_SPAN_BACK} 年 + 未来 ${YEAR_SPAN_FORWARD} 年；地支也可以当属相用，例如只选「子」= 所有鼠年）`}
        </p>
        {gan || zhi ? (
          <Years gan={gan} zhi={zhi} currentYear={currentYear} />
        ) : (
          <p>请至少选择天干或地支</p>
        )}
      </div>
    </Modal>
  );
}

/**
 * Expects at least one of `gan` and `zhi`, which the dialog checks before rendering it; an empty
 * one means no restriction. Future rows carry a negative age, so -3 is shown as 3 years ahead.
 */
function Years({ gan, zhi, currentYear }: { gan: string; zhi: string; currentYear: number }) {
  const rows = yearsOfGanZhi(gan, zhi, currentYear);
  // The last case needs no test of `zhi`, because without a stem there must be a branch.
  const chosen =
    gan && zhi ? `${gan}${zhi} 年` : gan ? `天干「${gan}」的年份` : `地支「${zhi}」的年份`;
  return (
    <section>
      <h3>{`${chosen} · 共 ${rows.length} 个`}</h3>
      <ul className="ganzhi-years selectable">
        {rows.map(({ year, ganzhi, zodiac, age, future }) => (
          <li key={year} className={future ? 'ganzhi-future' : undefined}>
            <b>{year} 年</b>
            <span>{`${ganzhi}年 · 属${zodiac}`}</span>
            <span>{future ? `未到（${-age} 年后）` : `${age} 周岁`}</span>
          </li>
        ))}
      </ul>
      <p className="hint">
        年龄按公历年差计（周岁，未扣生日）；干支年以立春 / 春节为界，公历 1–2
        月出生的，年干支可能仍属上一年。
      </p>
    </section>
  );
}
