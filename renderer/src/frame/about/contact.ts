import { SHARE_WEBSITE_URL } from '@vondrel/bridge';

interface Contact {
  /** The number of the QQ group. */
  group: string;
  site: string;
  email: string;
  /** QR codes in the folder `public`. */
  codes: readonly { file: string; label: string; caption: string }[];
  /** Address of the terms of use. */
  terms: string;
  /** The ICP filing of the website. */
  filing: { number: string; url: string };
}

/** Contact details in the about dialog. Empty ones are not shown. */
export const CONTACT: Contact = {
  group: '',
  site: SHARE_WEBSITE_URL,
  email: '',
  codes: [],
  terms: '',
  filing: { number: '', url: '' },
};
