import { useAskLogin } from '../../community/useAskLogin';

/** In the place of the user's own rows. A login may also have ended by itself. */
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
