export { NewsBandWidget } from '../news/news-band.ts';
