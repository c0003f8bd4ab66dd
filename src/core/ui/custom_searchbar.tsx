import type { ReactNode, RefObject } from 'react';
import { AppImage } from './app_image';
import { fieldText, onActionKey, standardBorder, useTextField } from './text_field';

interface CustomSearchBarProps {
  hint: string;
  visible: boolean;
  /** Classes in place of the standard border. */
  border?: string;
  /** Lets the caller move the focus. */
  focusNode?: RefObject<HTMLInputElement | null>;
  /** Receives the whole content after each change. */
  onChanged: (text: string) => void;
  suffix?: ReactNode;
  /** What the field holds: whoever draws it anew passes what has been typed. */
  initialText: string;
  /** A tap selects the whole text: what is typed then takes its place. */
  isSelectedByTap?: boolean;
}

/** The search field above a list. */
export function CustomSearchBar(props: CustomSearchBarProps) {
  return props.visible ? <SearchField {...props} /> : null;
}

function SearchField(props: CustomSearchBarProps) {
  const { hint, border = standardBorder, focusNode, onChanged, suffix, isSelectedByTap } = props;
  const { binding } = useTextField(props);
  // The browser's own cross would lie under it.
  const end = suffix ? 'pr-48 [&::-webkit-search-cancel-button]:hidden' : 'pr-16';
  return (
    <div className="relative">
      <AppImage
        asset="assets/images/search.svg"
        className="pointer-events-none absolute top-12 left-16 size-24 text-main-blue"
      />
      <input
        {...binding}
        ref={(element) => {
          binding.ref(element);
          if (focusNode) focusNode.current = element;
        }}
        className={`${fieldText} ${border} h-48 bg-main-blue/10 pl-48 ${end}`}
        type="search"
        placeholder={hint}
        aria-label={hint}
        enterKeyHint="search"
        onKeyDown={onActionKey('search')}
        onClick={isSelectedByTap ? ({ currentTarget }) => currentTarget.select() : undefined}
        onChange={({ currentTarget }) => onChanged(currentTarget.value)}
      />
      {suffix && <span className="absolute top-0 right-0 grid size-48 place-items-center">{suffix}</span>}
    </div>
  );
}
