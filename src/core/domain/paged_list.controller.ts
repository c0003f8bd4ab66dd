import { BaseController, ViewState } from './base_controller';

/** A list that the server gives page by page, and that is read as far as somebody scrolls. */
export abstract class PagedListController<Item> extends BaseController {
  items: readonly Item[] = [];
  isLastPage = false;
  isLoadingNextPage = false;
  /** The rest could not be read; what is there stays. */
  hasNextPageFailed = false;
  pageNumber = 1;

  /** Null when it could not be read. */
  protected abstract getPage(pageNumber: number): Promise<readonly Item[] | null>;
  protected abstract idOf(item: Item): number | null;

  /** From the first page. */
  async load() {
    const isOutdated = this.clear(ViewState.busy);
    const page = await this.getPage(1);
    if (isOutdated()) return;
    if (page) this.append(page);
    this.setState(page ? ViewState.idle : ViewState.error);
  }

  async getNextPage() {
    if (this.isLastPage || this.isLoadingNextPage || this.viewState !== ViewState.idle) return;
    const isOutdated = this.supersede();
    this.isLoadingNextPage = true;
    this.hasNextPageFailed = false;
    this.notifyListeners();
    const page = await this.getPage(this.pageNumber + 1);
    if (isOutdated()) return;
    this.isLoadingNextPage = false;
    this.hasNextPageFailed = page === null;
    if (page) {
      this.pageNumber += 1;
      this.append(page);
    }
    this.notifyListeners();
  }

  protected clear(viewState = ViewState.idle) {
    const isOutdated = this.supersede();
    this.items = [];
    this.pageNumber = 1;
    this.isLastPage = false;
    this.isLoadingNextPage = false;
    this.hasNextPageFailed = false;
    this.setState(viewState);
    return isOutdated;
  }

  /** The server may leave out what this person must not see, so a page that isn't full need not be the last. */
  protected isLast(_page: readonly Item[], added: readonly Item[]) {
    return added.length === 0;
  }

  /** What has been added meanwhile pushes earlier entries onto the next page. */
  private append(page: readonly Item[]) {
    const known = new Set(this.items.map((item) => this.idOf(item)));
    const added = page.filter((item) => this.idOf(item) === null || !known.has(this.idOf(item)));
    this.items = [...this.items, ...added];
    this.isLastPage = this.isLast(page, added);
  }
}
