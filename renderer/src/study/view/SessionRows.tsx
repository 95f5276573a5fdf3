import type { StudyChatListRow } from '@vondrel/bridge';
import { Fragment } from 'react';
import { FailedState } from '../../ui/EmptyState';
import { CloseIcon } from '../../ui/icons';
import { citedName } from '../cases/caseCtx';
import { citedOfDesc } from '../cases/storedCase';
import { parseChatMeta } from '../cases/studyMeta';
import type { Sessions } from './useSessions';
import './sessions.css';

interface SessionRowsProps {
  sessions: Sessions;
  openId: number | undefined;
  onOpen: (session: StudyChatListRow) => void;
  onDelete: (session: StudyChatListRow) => void;
}

/** A list of stored conversations, which can be opened or deleted. */
export function SessionRows({ sessions, openId, onOpen, onDelete }: SessionRowsProps) {
  const { list, failure, reload } = sessions;
  if (failure) return <FailedState text={failure} onRetry={reload} />;
  return (
    <ul className="study-sessions">
      {list?.map((session) => {
        const { id } = session;
        const title = session.title || '研习会话';
        return (
          <li key={id} aria-current={id === openId || undefined}>
            <button type="button" title={title} onClick={() => onOpen(session)}>
              <span data-running-text>{title}</span>
              <small>
                {citedNames(session)}
                {`${session.msgCount} 条`}
              </small>
            </button>
            <button
              type="button"
              className="btn-icon"
              title="删除该会话"
              aria-label={`删除会话：${title}`}
              onClick={() => onDelete(session)}
            >
              <CloseIcon />
            </button>
          </li>
        );
      })}
      {sessions.showOlder && (
        <li className="study-older">
          <button type="button" className="link" onClick={sessions.showOlder}>
            更早的会话
          </button>
        </li>
      )}
    </ul>
  );
}

/**
 * The names of the cases in a conversation. The title is not enough, because users ask the same
 * question about many persons.
 */
function citedNames({ scene, caseJson }: StudyChatListRow) {
  const cases = scene.startsWith('study') ? parseChatMeta(caseJson).cases : [];
  return cases.map(citedOfDesc).map((cited, place) => (
    <Fragment key={place}>
      <span translate={cited.person && 'no'}>{citedName(cited)}</span>
      {' · '}
    </Fragment>
  ));
}
