import { expect, test } from 'vitest';
import { uploadedFileAddress } from './uploadedFiles';

test.each([
  ['https://api.home.test', 'https://static.home.test/uploads/plan.png'],
  ['https://qelvo4api.home.test/', 'https://qelvo4.home.test/uploads/plan.png'],
])('uploads to %s are at %s', (server, address) => {
  expect(uploadedFileAddress(server, 'plan.png')).toBe(address);
});
