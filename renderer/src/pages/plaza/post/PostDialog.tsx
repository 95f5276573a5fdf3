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

/** A new topic for the square; somebody who is signed out is asked to sign in instead. */
export function PostDialog(props: PostDialogProps) {
  const readApp = useReadApp();
  // A login that ends later takes nothing away that was written.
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
