import { expect, test, vi } from 'vitest';
import { Notices } from '../../core/notices';
import { setTimezone } from '../../core/texts/displayTime';
import { type Photo, Photos } from './photos';

const time = new Date(Date.UTC(2024, 2, 5, 11, 7));

function begin(listedPhotos: Photo[]) {
  const calls: string[] = [];
  let readFile = async () => new Blob(['x'], { type: 'image/jpeg' });
  const source = {
    list: async () => listedPhotos,
    read: ({ id }: Photo) => {
      calls.push(`read ${id}`);
      return readFile();
    },
    remove: async ({ id }: Photo) => void calls.push(`remove ${id}`),
  };
  const notices = new Notices();
  const saveFile = async ({ name }: File) => {
    calls.push(name);
    return name;
  };
  const photos = new Photos(source, 'Gate/1', { platform: { saveFile }, notices });
  return { photos, calls, notices, answerBy: (by: typeof readFile) => (readFile = by) };
}

test('a photo is fetched once, however often it is saved, and named after its camera and time', async () => {
  setTimezone(3);
  const [dated, plain, odd]: Photo[] = [
    { id: 1, name: 'a.JPG', time },
    { id: 2, name: 'a', time },
    { id: 'x', name: '../x' },
  ];
  const { photos, calls } = begin([]);
  for (const photo of [dated!, dated!, plain!, odd!]) await photos.save(photo);
  const name = 'Gate_1 2024-03-05 14-07';
  expect(calls).toEqual(['read 1', `${name}.JPG`, `${name}.JPG`, 'read 2', `${name}.jpg`, 'read x', '.._x.jpg']);
  setTimezone(undefined);
});

test('a failed download is reported and can be repeated; one that ends after closing is not saved', async () => {
  const photo = { id: 1, name: 'a.jpg' };
  const { photos, calls, notices, answerBy } = begin([photo]);
  answerBy(() => Promise.reject(new Error('gone')));
  await photos.save(photo);
  expect([notices.current?.tone, photos.isBusy(photo, 'save')]).toEqual(['error', false]);

  let come: (file: Blob) => void = () => {};
  answerBy(() => new Promise((resolve) => (come = resolve)));
  const saving = photos.save(photo);
  photos.close();
  come(new Blob());
  await saving;
  expect(calls).toEqual(['read 1', 'read 1']);
});

test('a failed save is reported even after the gallery was closed', async () => {
  const { photos, notices, answerBy } = begin([]);
  answerBy(() => Promise.reject(new Error('gone')));
  photos.close();
  await photos.save({ id: 1, name: 'a.jpg' });
  expect(notices.current?.tone).toBe('error');
});

test('twelve photos are shown, then more; a deleted one leaves the list, even if the response was lost', async () => {
  const listedPhotos = Array.from({ length: 15 }, (_, id) => ({ id, name: `${id}.jpg` }));
  const { photos } = begin(listedPhotos);
  await photos.photoList.load();
  expect(photos.visiblePhotos).toHaveLength(12);
  photos.showMore();
  await photos.remove(photos.allPhotos[0]!);
  expect(photos.visiblePhotos.map(({ id }) => id)).toEqual(Array.from({ length: 14 }, (_, at) => at + 1));

  photos.source.remove = () => Promise.reject(new Error('lost'));
  listedPhotos.splice(0, 2);
  await photos.remove(photos.allPhotos[0]!);
  await expect.poll(() => photos.allPhotos[0]!.id).toBe(2);
});

test('a deleted photo does not come back with a list that was requested before', async () => {
  const listedPhotos = [1, 2].map((id) => ({ id, name: `${id}.jpg` }));
  const { photos } = begin(listedPhotos);
  await photos.photoList.load();
  let answer = (_photos: Photo[]) => {};
  vi.spyOn(photos.source, 'list').mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const refresh = photos.photoList.load();
  const oldList = [...listedPhotos];
  listedPhotos.shift();
  await photos.remove(oldList[0]!);
  answer(oldList);
  await refresh;
  await expect.poll(() => photos.photoList.state).toBe('loaded');
  expect(photos.allPhotos.map(({ id }) => id)).toEqual([2]);
});
