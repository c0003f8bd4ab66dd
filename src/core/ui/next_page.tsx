import * as Utils from '@/utils/utils';
import type { PagedListController } from '../domain/paged_list.controller';
import { LoadingFailure } from './loading_failure';
import { LoadingIndicator } from './loading_indicator';
import { useWhenVisible } from './use_when_visible';

/** Ends a list that is read page by page: more is loaded before the person has come to this. */
export function NextPage({ controller }: { controller: PagedListController<unknown> }) {
  const { pageNumber, isLoadingNextPage, hasNextPageFailed } = controller;
  const loadMore = () => void controller.getNextPage().catch(Utils.logFailure);
  return (
    <>
      {!hasNextPageFailed && <End key={pageNumber} onReached={loadMore} />}
      <div className="min-h-40">
        {isLoadingNextPage && <LoadingIndicator size={24} />}
        {hasNextPageFailed && <LoadingFailure onRetry={loadMore} />}
      </div>
    </>
  );
}

const End = ({ onReached }: { onReached: () => void }) => (
  <div ref={useWhenVisible<HTMLDivElement>(onReached, { margin: 500 })} />
);
