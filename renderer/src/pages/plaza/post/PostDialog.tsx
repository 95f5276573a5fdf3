import type { ResearcherProfile } from '@vondrel/bridge';
import { useEffect, useEffectEvent, useState } from 'react';
import { type SeekHelpIntent, useReadApp } from '../../../app';
import { useAskLogin } from '../../../community/useAskLogin';
import { PostForm } from './PostForm';

export interface PostDialogProps {
  onClose: () => void;
  onPublished: (consultNo: string) => void;
  initialResearcher?: ResearcherProfile;
  /** The chart that the user came from. */
  initialChart?: SeekHelpIntent;
}

/** The dialog for a new topic. Without a login, it opens the login dialog instead. */
export function PostDialog(props: PostDialogProps) {
  const readApp = useReadApp();
  // Checked only once: if the login expires later, the form with the user's text stays open.
  const [isSignedIn] = useState(() => readApp().user !== null);
  const askLogin = useAskLogin();
  const turnAway = useEffectEvent(() => {
    if (isSignedIn) return;
    askLogin();
    props.onClose();
  });
  useEffect(() => turnAway(), []);
  return isSignedIn && <PostForm {...props} />;
}
