import { BaseController, ViewState } from '@/core/domain/base_controller';
import { getIt, register } from '@/core/injection/get_it';
import { sessionManager } from '@/core/session/session_manager';
import { type ProgressiveBadge, TaskBadgeItem } from '../data/badge.model';
import { RewardsRepository } from '../data/rewards.repository';

/** The coins and badges that a patient has earned, or can earn. */
export class RewardsController extends BaseController {
  /** Null until they are known. */
  coins: number | null = null;
  /** Null until they are known. */
  progressiveBadges: readonly ProgressiveBadge[] | null = null;
  /** One for each kind of task that has badges. */
  taskBadges: readonly TaskBadgeItem[] = [];

  constructor(private readonly repository: RewardsRepository) {
    super();
    this.endWithThis(sessionManager.onLogOut(() => this.forget()));
  }

  /** What is known already stays on show meanwhile, and when the server can't be reached. */
  async load() {
    const { idEntity } = sessionManager.personInView;
    if (idEntity === null) return this.forget(ViewState.error);
    const isOutdated = this.supersede();
    const isFirst = this.coins === null && this.progressiveBadges === null;
    if (isFirst) this.setState(ViewState.busy);
    const [coins, badges] = await Promise.all([
      this.repository.getCoins(idEntity),
      this.repository.getBadgeData(idEntity),
    ]);
    if (isOutdated()) return;
    this.coins = coins ?? this.coins;
    if (badges) {
      this.progressiveBadges = badges.progressiveBadges ?? [];
      this.taskBadges = Object.values(badges.taskBadges ?? {}).filter(hasBadges);
    }
    this.setState(coins === null || badges === null ? ViewState.error : ViewState.idle);
  }

  private forget(viewState = ViewState.idle) {
    this.supersede();
    this.coins = null;
    this.progressiveBadges = null;
    this.taskBadges = [];
    this.setState(viewState);
  }
}

const hasBadges = (category: unknown): category is TaskBadgeItem =>
  category instanceof TaskBadgeItem && (category.baseline ?? category.hidden) !== null;

register(RewardsController, () => new RewardsController(getIt(RewardsRepository)));
