import type { CSSProperties } from 'react';
import { CheckIcon } from '../../ui/icons';
import type { LevelCard } from './levels';

interface LevelPanelProps {
  card: LevelCard;
  isSignedIn: boolean;
  /** The number of the certificate if the user holds this level; it may be empty. */
  certNo?: string;
  hasInProgress?: boolean;
  remainingAttempts?: number;
  disabled: boolean;
  onPick: () => void;
}

export function LevelPanel(props: LevelPanelProps) {
  const { card, isSignedIn, certNo, hasInProgress, remainingAttempts = 0 } = props;
  const { level, name, passScore, durationMin, color } = card;
  return (
    <section className="card level-panel" style={{ '--level': color } as CSSProperties}>
      <b className="level-code">{level}</b>
      <h2>{name}</h2>
      <p>合格分数 ≥ {passScore}分</p>
      <p>考试时长 {durationMin}分钟</p>
      <div className="level-foot">
        {certNo === undefined ? (
          <>
            <button
              type="button"
              className={hasInProgress ? 'btn btn-primary' : 'btn'}
              disabled={props.disabled}
              onClick={props.onPick}
            >
              {hasInProgress ? '继续考试' : isSignedIn ? '报名考试' : '登录后报名'}
            </button>
            {remainingAttempts > 0 && <p className="hint">剩余 {remainingAttempts} 次机会</p>}
          </>
        ) : (
          <>
            <p className="level-held">
              <CheckIcon /> 已认证
            </p>
            <p className="hint selectable">{certNo}</p>
          </>
        )}
      </div>
    </section>
  );
}
