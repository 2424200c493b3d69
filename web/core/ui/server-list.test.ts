import { runInInjectionContext } from '@angular/core';
import { Subject, of } from 'rxjs';
import { expect, test } from 'vitest';
import { createServices } from '../testing.ts';
import { type PageResult } from '../http/page-result.ts';
import { ServerList } from './server-list.ts';

const page = (content: string[], totalPages = 1): PageResult<string> => ({
  content,
  totalPages,
  totalElements: 9,
});

/** A list whose requests are answered by hand, in any order. */
function openList() {
  const sent: { query: { search: string; page: number }; answer: Subject<PageResult<string>> }[] = [];
  const list = runInInjectionContext(
    createServices(),
    () =>
      new ServerList({
        query: { search: '', page: 0 },
        load: query => {
          const answer = new Subject<PageResult<string>>();
          sent.push({ query, answer });
          return answer;
        },
        explain: () => 'failed',
      }),
  );
  list.load();
  return { list, sent };
}

test('only the latest answer counts', () => {
  const { list, sent } = openList();
  list.change({ search: 'tea' });
  sent[1]!.answer.next(page(['tea']));
  sent[0]!.answer.next(page(['all']));
  expect([list.rows(), list.isLoading()]).toEqual([['tea'], false]);
});

test('rows stay when a newer answer fails, and trying again ends the failure', () => {
  const { list, sent } = openList();
  sent[0]!.answer.next(page(['tea']));
  list.load();
  sent[1]!.answer.error(new Error());
  expect([list.rows(), list.error(), list.isLoading()]).toEqual([['tea'], 'failed', false]);
  list.load();
  sent[2]!.answer.next(page(['tea', 'milk']));
  expect([list.rows().length, list.error()]).toEqual([2, null]);
});

test('another search begins on the first page; a page that is gone gives way to the last', () => {
  const { list, sent } = openList();
  list.turnTo(3);
  expect(sent[1]!.query).toEqual({ search: '', page: 3 });
  sent[1]!.answer.next(page([], 2));
  expect(sent[2]!.query).toEqual({ search: '', page: 1 });
  list.change({ search: 'tea' });
  expect(sent[3]!.query).toEqual({ search: 'tea', page: 0 });
});

test('a list without pages', () => {
  const list = runInInjectionContext(
    createServices(),
    () => new ServerList({ query: {}, load: () => of(['tea', 'milk']), explain: () => '' }),
  );
  list.load();
  list.update(row => row.toUpperCase());
  expect([list.rows(), list.total(), list.pages()]).toEqual([['TEA', 'MILK'], 2, 1]);
});
