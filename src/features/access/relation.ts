import { makeAutoObservable, runInAction } from 'mobx';
import { showFailure } from '../../controls/showFailure';
import { failureCode, isRefusal, StateFailure, unknownUser } from '../../core/api/errors';
import type { Hub } from '../../core/hub';
import { Loading } from '../../core/loading';
import { statusCodes } from '../../core/model/peoplePaths';
import type { Notices } from '../../core/notices';
import { fetchPerson, type PeopleKind, type Person, displayName } from '../../core/sharing/people';
import type { PeopleAnswer } from '../../core/sharing/sharing';
import { TaskRunner } from '../../core/taskRunner';

const statusAfter: Readonly<Record<PeopleAnswer, number>> = {
  accept: statusCodes.accepted,
  reject: statusCodes.rejected,
  cancel: statusCodes.rejected,
  remove: statusCodes.rejected,
};

/** The relation between the user and a friend or technician, with the user's answers. */
export class Relation {
  readonly work: TaskRunner;
  /** Whether the user has answered while the page was open. */
  hasAnswered = false;
  readonly loading: Loading<Person>;
  /** The status after the last answer, until the cloud reports it. */
  private answeredStatus: number | undefined = undefined;

  constructor(
    private readonly hub: Pick<Hub, 'lists' | 'sharing'>,
    private readonly kind: PeopleKind,
    private readonly id: number,
    /** The person as listed, to show until the cloud has answered. */
    private readonly listedPerson: Person | undefined,
    notices: Notices,
  ) {
    this.work = new TaskRunner({
      tellLate: (failure) => {
        // A StateFailure means that the account has changed, and the failure no longer matters.
        if (!(failure instanceof StateFailure)) showFailure(notices, failure, this.person && displayName(this.person));
      },
    });
    this.loading = new Loading(() => fetchPerson(hub.lists.services.newCabinet, kind, id));
    makeAutoObservable<Relation, 'hub' | 'kind' | 'id' | 'listedPerson'>(this, {
      work: false,
      loading: false,
      hub: false,
      kind: false,
      id: false,
      listedPerson: false,
    });
  }

  get person(): Person | undefined {
    const person = this.loading.value ?? this.listedPerson;
    return person && { ...person, status: this.answeredStatus ?? person.status ?? this.listedPerson?.status };
  }

  /** Resolves to whether the cloud has taken the answer, even if its response got lost. */
  async answer(answer: PeopleAnswer): Promise<boolean> {
    const statusBefore = this.person?.status;
    const isConfirmed = await this.work.run(async () => {
      await this.hub.sharing.answer(this.kind, this.id, answer);
      runInAction(() => {
        this.hasAnswered = true;
        this.answeredStatus = statusAfter[answer];
      });
    });
    if (isConfirmed) return true;
    const isRefused = isRefusal(this.work.failure);
    await this.reload();
    const isRemoved = answer !== 'accept' && failureCode(this.loading.error) === unknownUser;
    // After a refusal, the new status comes from the other person or another phone.
    const hasNewStatus =
      !isRefused && this.person?.status !== statusBefore && this.person?.status === statusAfter[answer];
    if (isRemoved || hasNewStatus) this.work.clearFailure();
    return isRemoved || hasNewStatus;
  }

  /** Loads the person anew, such as after an answer. */
  async reload(): Promise<void> {
    await this.loading.load();
    if (this.loading.state === 'loaded') runInAction(() => (this.answeredStatus = undefined));
  }

  close(): void {
    this.work.detach();
    this.loading.close();
  }
}
