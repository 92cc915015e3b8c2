import { makeAutoObservable, observableRef, runInAction } from 'mobx';
import { decodeJson } from '../api/answers';
import { apiErrorCode, failureDetails, FormatFailure, ServerFailure, SessionFailure } from '../api/errors';
import type { NewCabinetClient } from '../api/newCabinet';
import type { OldCabinetClient } from '../api/oldCabinet';
import { isJsonMap } from '../json/json';
import { readJsonPath } from '../json/read';
import { type Turn, Turns } from '../turns';

const qrPath = 'auth/login/qr';
const keyExpired = 3007;
const retryPause = 5_000;

/** The event stream on which the cloud sends the token. */
export interface TokenStream {
  follow(listener: {
    event(event: { type: string; data: string }): void;
    failure(failure: unknown): void;
    end(): void;
  }): void;
  stop(): void;
}

/** Opens the stream of a key at a server. */
export type OpenTokenStream = (server: string, key: string) => Promise<TokenStream>;

/** Waits until another device of the user lets this one in. */
export class QrSignInWait {
  phase: 'loading' | 'waiting' | 'received' | 'expired' | 'failed' = 'loading';
  /** The content of the code that the other device scans. */
  key = '';
  token = '';
  failure: unknown = undefined;
  private readonly turns = new Turns();
  private stream: TokenStream | undefined;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly server: string,
    private readonly newCabinet: NewCabinetClient,
    private readonly openStream: OpenTokenStream,
  ) {
    makeAutoObservable<QrSignInWait, 'server' | 'newCabinet' | 'openStream' | 'turns' | 'stream' | 'retryTimer'>(this, {
      failure: observableRef,
      server: false,
      newCabinet: false,
      openStream: false,
      turns: false,
      stream: false,
      retryTimer: false,
    });
  }

  /** Requests a key, also in place of an old one. */
  async open(): Promise<void> {
    this.close();
    const turn = this.turns.next();
    this.phase = 'loading';
    this.failure = undefined;
    try {
      const options = { anonymous: true, server: this.server, secret: true };
      const answer = await this.newCabinet.v3Call(qrPath, 'GET', undefined, options);
      const key = readJsonPath(['key'], answer, 'text') ?? '';
      if (!key.trim()) throw new FormatFailure('Missing QR key');
      if (turn.isOver) return;
      runInAction(() => {
        this.key = key;
        this.phase = 'waiting';
      });
    } catch (failure) {
      if (!turn.isOver) this.end('failed', failure);
      return;
    }
    await this.openTokenStream(turn);
  }

  close(): void {
    this.turns.stop();
    clearTimeout(this.retryTimer);
    this.stream?.stop();
    this.stream = undefined;
  }

  private async openTokenStream(turn: Turn): Promise<void> {
    const unlessOver = (react: () => void) => turn.isOver || react();
    const tryLater = () => {
      this.retryTimer = setTimeout(() => void this.openTokenStream(turn), retryPause);
    };
    try {
      const stream = await this.openStream(this.server, this.key);
      if (turn.isOver) return stream.stop();
      this.stream = stream;
      stream.follow({
        event: ({ type, data }) => unlessOver(() => type === 'create' && this.applyToken(data)),
        failure: (failure) => unlessOver(() => this.endIfRefused(failure)),
        end: () => unlessOver(tryLater),
      });
    } catch {
      // The stream's code could not be fetched.
      unlessOver(tryLater);
    }
  }

  private applyToken(data: string): void {
    try {
      const token = tokenIn(data);
      if (!token) return;
      this.token = token;
      this.end('received');
    } catch (failure) {
      this.end('failed', failure);
    }
  }

  /** The stream reconnects by itself; only a refusal ends the wait. */
  private endIfRefused(failure: unknown): void {
    const details = failureDetails(failure) ?? {};
    const status = Number(details.http_status);
    if (failure instanceof ServerFailure && apiErrorCode(details) === keyExpired) return this.end('expired');
    const isRefusal = failure instanceof ServerFailure && status >= 400 && status < 500;
    if (isRefusal || failure instanceof SessionFailure || failure instanceof FormatFailure) this.end('failed', failure);
  }

  private end(phase: 'received' | 'expired' | 'failed', failure?: unknown): void {
    this.close();
    runInAction(() => {
      this.phase = phase;
      this.failure = failure;
    });
  }
}

/** Empty if the cloud has no token yet. */
function tokenIn(data: string): string {
  const content = decodeJson(data);
  const token = isJsonMap(content) ? (content.token ?? '') : undefined;
  if (typeof token !== 'string') throw new FormatFailure('Missing QR token');
  return token;
}

/** Lets in the device whose code was scanned. The code is sent exactly as it was read. */
export async function approveSignIn(newCabinet: NewCabinetClient, key: string): Promise<void> {
  if (!key.trim()) throw new FormatFailure('Missing QR key');
  await newCabinet.v3Call(qrPath, 'POST', { key }, { secret: true });
}

/** For a sign-in to the old cabinet. */
export async function approveOldSignIn(oldCabinet: Pick<OldCabinetClient, 'legacyRequest'>, id: string): Promise<void> {
  await oldCabinet.legacyRequest('v1/qr/accept', { version: 1, params: { id }, quiet: true, secret: true });
}
