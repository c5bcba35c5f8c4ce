/** A refusal in the shape that the client library reads: code, message, details and hint. */
export class RequestError extends Error {
  readonly status: number;
  readonly code: string;
  readonly details: string | object | null;
  readonly hint: string | null;

  constructor(
    status: number,
    code: string,
    message: string,
    more: { details?: string | object | null; hint?: string | null } = {},
  ) {
    super(message);
    this.status = status;
    this.code = code;
    this.details = more.details ?? null;
    this.hint = more.hint ?? null;
  }
}

export type ErrorAnswer = {
  status: number;
  body: { code: string; message: string; details: string | object | null; hint: string | null };
};

/** Refusals and database errors are passed on; of anything else only the fact is told. */
export function errorAnswer(error: unknown, isAnonymous: boolean): ErrorAnswer {
  if (error instanceof RequestError) {
    const { status, code, message, details, hint } = error;
    return { status, body: { code, message, details, hint } };
  }
  const { code, message, detail, hint } = error as { [field: string]: string | undefined };
  if (code && /^(?=.*\d)[0-9A-Z]{5}$/.test(code)) {
    return {
      status: statusOf(code, isAnonymous),
      // A refused row comes whole, with columns that the caller may not read.
      body: {
        code,
        message: message ?? '',
        details: detail && !detail.startsWith('Failing row') ? detail : null,
        hint: hint ?? null,
      },
    };
  }
  console.error(error);
  return {
    status: 500,
    body: { code: 'XX000', message: 'Erro interno do backend local.', details: null, hint: null },
  };
}

const statusOfCode: Record<string, number> = {
  '23503': 409,
  '23505': 409,
  '25006': 405,
  '42883': 404,
  '42P01': 404,
  '42P17': 500,
  P0001: 400,
};
const statusOfClass: Record<string, number> = {
  '08': 503,
  '09': 500,
  '0L': 403,
  '0P': 403,
  '25': 500,
  '28': 403,
  '2D': 500,
  '38': 500,
  '39': 500,
  '3B': 500,
  '40': 500,
  '53': 503,
  '54': 500,
  '55': 500,
  '57': 500,
  '58': 500,
  F0: 500,
  HV: 500,
  P0: 500,
  XX: 500,
};

function statusOf(code: string, isAnonymous: boolean): number {
  if (code === '42501') return isAnonymous ? 401 : 403;
  // A procedure chooses its own status by raising "PT" and the number.
  if (/^PT[2-5]\d\d$/.test(code)) return Number(code.slice(2));
  return statusOfCode[code] ?? statusOfClass[code.slice(0, 2)] ?? 400;
}
