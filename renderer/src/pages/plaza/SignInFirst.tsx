import { useAskLogin } from '../../community/useAskLogin';

/** Replaces the user's own rows. The login may also have expired while the page was open. */
export function SignInFirst() {
  const askLogin = useAskLogin();
  return (
    <>
      登录后可查看，
      <button type="button" className="link" onClick={askLogin}>
        登录
      </button>
    </>
  );
}
