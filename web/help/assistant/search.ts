import { type HelpArticle } from './article.ts';
import { PREFIXES, STOP_WORDS, SUFFIXES, SYNONYMS } from './words.ts';

/** The least score of an answer that is given without asking back. */
export const CONFIDENT_SCORE = 0.55;

export interface SearchResult {
  confident: boolean;
  /** Best first. */
  results: { article: HelpArticle; score: number }[];
}

const ARABIC_ZERO = 0x660;

export const normalize = (text: string | null | undefined): string =>
  (text ?? '')
    .toLowerCase()
    .replace(/[\u064b-\u0652\u0670\u0640\u0621]/g, '')
    .replace(/[\u0623\u0625\u0622\u0671]/g, '\u0627')
    .replace(/\u0629/g, '\u0647')
    .replace(/[\u0649\u0626]/g, '\u064a')
    .replace(/\u0624/g, '\u0648')
    .replace(/[\u0660-\u0669]/g, digit => String(digit.charCodeAt(0) - ARABIC_ZERO))
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

const wordsOf = (text: string): string[] => normalize(text).split(' ').filter(Boolean);

const stopWords = new Set(wordsOf(STOP_WORDS));
const synonyms = new Map(
  Object.entries(SYNONYMS).flatMap(([term, words]) =>
    wordsOf(words).map(word => [word, normalize(term)] as const),
  ),
);

const lengthOf = (word: string): number => [...word].length;
const longEnough = (form: string): boolean => lengthOf(form) >= 3;

/** One word for all that mean the same, without the syllables that Arabic joins to it. */
export function canonical(word: string): string {
  const bare = PREFIXES.filter(prefix => word.startsWith(prefix))
    .map(prefix => word.slice(prefix.length))
    .filter(longEnough);
  const stems = [word, ...bare];
  const shorter = stems.flatMap(stem =>
    SUFFIXES.filter(suffix => stem.endsWith(suffix))
      .map(suffix => stem.slice(0, -suffix.length))
      .filter(longEnough),
  );
  const known = [...stems, ...shorter].find(form => synonyms.has(form));
  if (known) return synonyms.get(known)!;
  return stems.reduce((best, stem) => (lengthOf(stem) < lengthOf(best) ? stem : best));
}

/** What a text is about, each thing once. */
export function tokens(text: string | null | undefined): string[] {
  const found = normalize(text)
    .split(' ')
    .filter(word => word && !stopWords.has(word) && (lengthOf(word) > 1 || /\p{N}/u.test(word)))
    .map(canonical)
    .filter(word => !stopWords.has(word));
  return [...new Set(found)];
}

interface ArticleIndex {
  title: Set<string>;
  strong: Set<string>;
  weak: Set<string>;
  /** Of title and keywords, those long enough to be known by their beginning. */
  long: string[];
}

const indexes = new WeakMap<HelpArticle, ArticleIndex>();

function indexOf(article: HelpArticle): ArticleIndex {
  const known = indexes.get(article);
  if (known) return known;
  const { ar, en, keywords } = article;
  const title = new Set(tokens(`${ar.q} ${en.q}`));
  const strong = new Set(tokens(keywords));
  const weak = new Set(tokens([...ar.steps, ...en.steps].join(' ')));
  const long = [...title, ...strong].filter(word => lengthOf(word) >= 4);
  const index = { title, strong, weak, long };
  indexes.set(article, index);
  return index;
}

function weightOf(token: string, { title, strong, weak, long }: ArticleIndex): number {
  if (title.has(token)) return 1;
  if (strong.has(token)) return 0.85;
  const isPart = (word: string) => word.startsWith(token) || token.startsWith(word);
  if (lengthOf(token) >= 4 && long.some(isPart)) return 0.6;
  return weak.has(token) ? 0.35 : 0;
}

/** Ranks the articles by how well they answer; the given order decides between equals. */
export function search(articles: readonly HelpArticle[], query: string): SearchResult {
  const asked = tokens(query);
  const rated = articles.map(article => {
    const index = indexOf(article);
    return { article, index, weights: asked.map(token => weightOf(token, index)) };
  });
  const matched = asked.filter((_, place) => rated.some(({ weights }) => weights[place]! > 0)).length;
  if (!matched) return { confident: false, results: [] };
  const divisor = matched + 0.35 * (asked.length - matched);

  const results = rated
    .map(({ article, index: { title }, weights }) => {
      const sum = weights.reduce((total, weight) => total + weight, 0);
      const knowsAll = weights.every(weight => weight >= 0.85);
      const named = asked.filter(token => title.has(token)).length;
      const score = sum / divisor + (knowsAll ? 0.1 : 0) + (title.size ? (0.08 * named) / title.size : 0);
      return { article, score };
    })
    .filter(({ score }) => score > 0.2)
    .sort(
      (one, other) =>
        other.score - one.score ||
        Number(other.article.starter ?? false) - Number(one.article.starter ?? false) ||
        (one.article.order ?? 0) - (other.article.order ?? 0),
    )
    .slice(0, 3);
  return { confident: isConfident(results), results };
}

function isConfident([first, second]: SearchResult['results']): boolean {
  if (!first || first.score < CONFIDENT_SCORE) return false;
  if (!second) return true;
  const lead = first.score - second.score;
  if (lead >= 0.1) return true;
  const isPreferred = !!first.article.starter && !second.article.starter;
  return first.score >= 0.95 && (lead > 0.02 || isPreferred);
}

const pathOf = (url: string): string => url.split(/[?#]/)[0] || '/';

/** The articles about a page, then those that every page offers. */
export function suggestionsFor(articles: readonly HelpArticle[], url: string, limit?: number): HelpArticle[] {
  const path = pathOf(url);
  const isAbout = ({ pages = [] }: HelpArticle) =>
    pages.some(page => path === page || path.startsWith(`${page}/`));
  const found = [...articles.filter(isAbout), ...articles.filter(({ starter }) => starter)];
  return [...new Set(found)].slice(0, limit || 4);
}
