import { useState } from 'react';
import './Avatar.css';

interface AvatarProps {
  name: string;
  /** Of a picture; without one, or when it cannot be shown, the name stands there. */
  url?: string;
}

/** Somebody's picture or first character in a circle that grows with the text around it. */
export function Avatar({ name, url }: AvatarProps) {
  const [broken, setBroken] = useState<string>();
  return (
    <span className="avatar" aria-hidden="true" translate="no">
      {url && url !== broken ? (
        <img src={url} alt="" onError={() => setBroken(url)} />
      ) : (
        <span>{Array.from(name.trim())[0]}</span>
      )}
    </span>
  );
}
