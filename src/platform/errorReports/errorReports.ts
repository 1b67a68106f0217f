import { CallFailure } from '../../backend/http/callFailure';
import { HttpsException } from '../../backend/http/failures';
import { appVersion, buildVersion } from '../../core/application';
import { AppException, unwrapped } from '../../core/failures';
import type { LogEntry, LogOutput } from '../../core/log/logger';
import { maskText } from '../../core/log/masking';
import { randomId } from '../../core/randomId';
import type { AnalyticsAdapter, Traits } from '../analytics/analyticsAdapter';

export interface ErrorReport {
  readonly errorId: string;
  readonly time: Date;
  readonly release: string;
  readonly environment: 'release';
  readonly tag: string;
  readonly message: string;
  readonly stack: string;
  readonly requestId?: string;
  readonly userId?: string;
}

/** Failed calls are reported again as the app's own failure; expected failures never. */
const isExpected = (error: unknown): boolean =>
  error instanceof CallFailure || (error instanceof AppException && (error.isExpected || error.isTransient));
/** A `ResizeObserver` that needs another frame, which browsers report as an error of the page. */
const isNotice = (message: string): boolean => message.startsWith('ResizeObserver loop');

interface Parts {
  readonly send: (report: ErrorReport) => unknown;
  /** Share of errors that is reported, from 0 to 1. None: reports are switched off. */
  readonly share: number;
  readonly random?: () => number;
}

/** Reports unhandled errors, and those that are logged as exceptions. */
export class ErrorReports implements LogOutput, AnalyticsAdapter {
  readonly name = 'ErrorReports';
  readonly #parts: Parts;
  /** Several layers may log the same error. */
  readonly #reported = new WeakSet<object>();
  #userId: string | undefined;

  constructor(parts: Parts) {
    this.#parts = parts;
  }

  /** Errors that reach the window were not handled. */
  get isUsed(): boolean {
    return this.#parts.share > 0;
  }

  listen(): void {
    addEventListener('error', ({ error, message }) => {
      if (!isNotice(message)) this.report(error ?? message, 'window');
    });
    addEventListener('unhandledrejection', ({ reason }) => this.report(reason, 'window'));
  }

  identify({ id }: Traits): void {
    this.#userId = id;
  }

  forget(): void {
    this.#userId = undefined;
  }

  event(): void {}

  write({ level, tag, message }: LogEntry, error: unknown): void {
    if (level === 'exception' || level === 'critical') this.report(error ?? message, tag, message);
  }

  report(reported: unknown, tag: string, message = ''): void {
    const error = unwrapped(reported);
    const { random = Math.random, share, send } = this.#parts;
    if (isExpected(error)) return;
    if (error instanceof Error) {
      if (this.#reported.has(error)) return;
      this.#reported.add(error);
    }
    if (random() >= share) return;
    const requestId = error instanceof HttpsException ? error.trace?.requestId : undefined;
    send({
      errorId: reported instanceof AppException ? reported.id : randomId(),
      time: new Date(),
      release: `${appVersion}+${buildVersion}`,
      environment: 'release',
      tag,
      message: maskText([message, error instanceof Error ? `${error.name}: ${error.message}` : String(error)].filter(Boolean).join(' – ')),
      stack: maskText(error instanceof Error ? (error.stack ?? '') : ''),
      ...(requestId ? { requestId } : {}),
      ...(this.#userId ? { userId: this.#userId } : {}),
    });
  }
}
