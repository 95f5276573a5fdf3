import { useState } from 'react';
import './Avatar.css';

interface AvatarProps {
  name: string;
  /**
   * Address of a picture. Without one, or if it cannot be loaded, the first character of the name
   * is shown.
   */
  url?: string;
}

/** A person's picture or first character in a circle that grows with the font size. */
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
