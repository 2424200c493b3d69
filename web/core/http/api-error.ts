/** What a refusal says beside its code and message, such as `quantity` or `conflicts`. */
type ErrorBody = Record<string, unknown>;

/** A failed backend call. */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** The HTTP status, 0 when no answer came. */
  readonly status: number;
  readonly body: ErrorBody;

  constructor(status: number, body: unknown) {
    const fields = typeof body === 'object' && body !== null ? (body as ErrorBody) : {};
    super(typeof fields['message'] === 'string' ? fields['message'] : '');
    this.status = status;
    this.body = fields;
  }

  get code(): string | undefined {
    const { code } = this.body;
    return typeof code === 'string' ? code : undefined;
  }
}

/** Some messages begin with their code, or end with English words for other callers. */
const MARKS = /^[A-Z]+_[A-Z_]+: *| \([a-z ]+\)$/g;

/** The backend's own words about a failure, else the text given. */
export const errorText = (error: unknown, fallback: string): string =>
  (error instanceof ApiError && error.message.replace(MARKS, '').trim()) || fallback;

/** True when nothing says whether the backend has received the call. */
export const isUnanswered = (error: unknown): boolean => error instanceof ApiError && error.status === 0;

/** Nothing was sent, since somebody else has changed the same: what every form has to say, whatever else went wrong. */
export const CHANGED_MEANWHILE = 'CHANGED_MEANWHILE';

export const newsOfOthers = (error: unknown): string | null =>
  error instanceof ApiError && error.code === CHANGED_MEANWHILE ? error.message : null;
