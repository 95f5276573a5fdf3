import { SHARE_WEBSITE_URL } from '@vondrel/bridge';

interface Contact {
  /** The number of the QQ group. */
  group: string;
  site: string;
  email: string;
  /** Pictures of the folder `public`. */
  codes: readonly { file: string; label: string; caption: string }[];
  /** How to reach the maker, and the terms of use. */
  terms: string;
  /** The site's entry in the national registry. */
  filing: { number: string; url: string };
}

/** How users reach the maker. What is empty is not shown. */
export const CONTACT: Contact = {
  group: '',
  site: SHARE_WEBSITE_URL,
  email: '',
  codes: [],
  terms: '',
  filing: { number: '', url: '' },
};
