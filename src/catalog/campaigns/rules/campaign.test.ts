/*
 * Checks that unreadable parts of a typed id list are dropped and that empty text gives null.
 */
import { expect, test } from 'vitest';
import { readCampaignIds } from './campaign';

test.each([
  { text: '150,151, 152', ids: [150, 151, 152] },
  { text: '150,abc', ids: [150] },
  { text: '', ids: null },
])('campaigns blocked by "$text"', ({ text, ids }) => expect(readCampaignIds(text)).toEqual(ids));
