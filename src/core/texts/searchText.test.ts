import { expect, test } from 'vitest';
import { compileSearch, matchText, searchForms } from './searchText';

test.each([
  ['Котёл', ['котёл']],
  ['zhara', ['zhara', 'ярфкф', 'жара']],
  ['shchi', ['shchi', 'ырсрш', 'щи']],
  ['деф', ['деф', 'def']],
  ['x5', ['x5', 'ч5', 'кс5']],
])('the word %s has the forms that it may stand for', (word, forms) => {
  expect(searchForms(word.toLowerCase())).toEqual(forms);
});

test.each([
  ['КОТЕЛ', 'Котёл', 0],
  ['rjntk', 'котел', 1],
  ['kotel', 'котел', 1],
  ['wifi', 'Wi-Fi модуль', 10],
  ['wi-fi', 'wifi', 10],
  ['котел', 'ко тел', 10],
  ['котел', 'ко телефон', undefined],
  ['тремостат', 'Термостат', 30],
  ['термотат', 'Термостат', 20],
  ['насос', 'Ночной (пасос)', 30],
  ['тк2', 'тк 3', undefined],
  ['дом', 'дым', undefined],
  ['a.b*c', 'xa.b*c', 0],
  ['a.b*c', 'aabbc', undefined],
  ['котел кухня', 'Кухня: kotel', undefined],
  ['котел кухня', 'Кухня, котел №2', 0],
  [' – _ ', 'a – b', undefined],
  ['', 'anything', undefined],
])('"%s" in "%s" ranks %s', (query, text, rank) => {
  const match = matchText(compileSearch(query), text);
  expect(match.isFull ? match.rank : undefined).toBe(rank);
});
