/*
 * Switches between the topic list and the views that replace it, and lays the dialog for a new
 * topic over whichever is showing. The rows and the filter live here rather than in TopicGrid, so
 * they outlast a visit to another view. Most ways out of the list pass through signedIn, which
 * asks for a login instead of acting; the leaderboard opens without one.
 */
import type { ResearcherProfile } from '@vondrel/bridge';
import { useEffect, useState } from 'react';
import { type SeekHelpIntent, useActions, useApp, usePagination } from '../../app';
import { ConsultationDetail } from '../../community/ConsultationDetail';
import { useAskLogin } from '../../community/useAskLogin';
import { MyConsultations } from './MyConsultations';
import { MyResponses } from './MyResponses';
import { PostDialog } from './post/PostDialog';
import { ResearcherLeaderboard } from './ResearcherLeaderboard';
import { ResearcherProfilePage } from './ResearcherProfilePage';
import { ANY_TOPIC, type SquareFilter, TopicGrid } from './TopicGrid';
import './plaza.css';

/**
 * Only detail and researcher carry an id, so the compiler makes sure that neither view is opened
 * without it.
 */
type View =
  | { name: 'list' | 'my' | 'myResponses' | 'leaderboard' }
  | { name: 'detail'; consultNo: string }
  | { name: 'researcher'; userId: string };

/** What the dialog for a new topic starts with. */
interface Posting {
  inviteTarget?: ResearcherProfile;
  seekPreset?: SeekHelpIntent;
}

/** The square: the list of topics, or one of the views that replace it. */
export function Plaza() {
  const isSignedIn = useApp((app) => app.user !== null);
  const seekHelpIntent = useApp((app) => app.seekHelpIntent);
  const { setSeekHelpIntent } = useActions();
  const askLogin = useAskLogin();
  const [view, setView] = useState<View>({ name: 'list' });
  const [posting, setPosting] = useState<Posting | null>(null);
  const [filter, setFilter] = useState<SquareFilter>(ANY_TOPIC);
  // Only the completed filter is sent, as status 4; any other status is left out of the request,
  // as is an unset field. Both are dependencies, so changing either starts the list again.
  const rows = usePagination(
    (page, pageSize) =>
      desk.community.listSquare({
        page,
        pageSize,
        ...(filter.status === 'completed' && { status: 4 }),
        ...(filter.field && { studyField: filter.field }),
      }),
    [filter.status, filter.field],
    ({ consultNo }) => consultNo,
  );

  // Another page asked for a topic about a chart. The request is used once, even without a login.
  if (seekHelpIntent && seekHelpIntent !== posting?.seekPreset)
    setPosting({ seekPreset: seekHelpIntent });
  // Clears the shared request after the render that copied it into posting. The comparison above
  // stops that render from repeating, since seekPreset then equals the request. Without the
  // clearing, closing the dialog would make the two differ and open it again.
  useEffect(() => {
    if (seekHelpIntent) setSeekHelpIntent(null);
  }, [seekHelpIntent, setSeekHelpIntent]);

  // Signed out, the action is dropped and not resumed after the login, so the user has to click
  // again.
  const signedIn = (act: () => void) => (isSignedIn ? act() : askLogin());
  const open = (next: View) => signedIn(() => setView(next));
  const post = () => signedIn(() => setPosting({}));
  const openTopic = (consultNo: string) => open({ name: 'detail', consultNo });
  // The topic or the user's own lists may have changed something, so the square is read again on
  // return. Going from a researcher back to the leaderboard skips this.
  const backToList = () => {
    setView({ name: 'list' });
    rows.refresh();
  };

  return (
    <>
      {view.name === 'list' && (
        <TopicGrid
          rows={rows}
          filter={filter}
          onFilter={setFilter}
          onTopic={openTopic}
          onLeaderboard={() => setView({ name: 'leaderboard' })}
          onMine={(name) => open({ name })}
          onPost={post}
        />
      )}
      {view.name === 'detail' && (
        <ConsultationDetail consultNo={view.consultNo} onBack={backToList} />
      )}
      {view.name === 'my' && <MyConsultations onBack={backToList} onPost={post} />}
      {view.name === 'myResponses' && <MyResponses onBack={backToList} />}
      {view.name === 'leaderboard' && (
        <ResearcherLeaderboard
          onBack={backToList}
          onView={({ userId }) => setView({ name: 'researcher', userId: String(userId) })}
          onInvite={(inviteTarget) => setPosting({ inviteTarget })}
        />
      )}
      {view.name === 'researcher' && (
        <ResearcherProfilePage
          userId={view.userId}
          onBack={() => setView({ name: 'leaderboard' })}
        />
      )}
      {posting && (
        <PostDialog
          initialResearcher={posting.inviteTarget}
          initialChart={posting.seekPreset}
          onClose={() => setPosting(null)}
          onPublished={(consultNo) => {
            // The dialog may have been opened over any view, such as the leaderboard for an
            // invitation. Publishing leaves that view for the new topic.
            setPosting(null);
            rows.refresh();
            setView({ name: 'detail', consultNo });
          }}
        />
      )}
    </>
  );
}
