import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { isOwnServer, joinAddress } from '@/network/request_encoding';
import { type ImageKind, serverImages } from '@/network/server_images';
import * as Utils from '@/utils/utils';
import { ConfigHolder } from '../configuration/config_holder';

interface AuthorizedImageProps {
  path: string | null;
  /** Edge of the square in design units; absent, the image has its own size. */
  size?: number;
  /** How it fills the square. */
  fit?: 'contain' | 'cover' | 'fill';
  /** Draws around the image, which is not there yet at first. */
  frameBuilder?: (image: ReactNode, isLoaded: boolean) => ReactNode;
  /** Stands in place of an image that can't be loaded. */
  errorPlaceholder?: ReactNode;
  /** The path follows the server's base address. */
  prefixBaseUrl?: boolean;
  /** Everybody may see it: the server doesn't learn who does. */
  isPublic?: boolean;
  /** It shows what somebody looks like, and is kept longer. */
  isPerson?: boolean;
  /** What the image shows; left out where a text beside it says the same. */
  label?: string;
}

/** An image that the server gives to signed-in people only, unless it `isPublic`. */
export function AuthorizedImage({ path, prefixBaseUrl = false, ...props }: AuthorizedImageProps) {
  if (!path) return <ErrorContent size={props.size} />;
  const address = prefixBaseUrl ? joinAddress(ConfigHolder.apiUrl, path) : path;
  return <LoadedImage key={address} address={address} {...props} />;
}

function LoadedImage(props: Omit<AuthorizedImageProps, 'path' | 'prefixBaseUrl'> & { address: string }) {
  const { address, size, fit = 'contain', frameBuilder, errorPlaceholder, label = '' } = props;
  const { source, hasFailed, onError } = useImageSource(address, props);
  const [isLoaded, setIsLoaded] = useState(false);

  if (hasFailed) return errorPlaceholder ?? <ErrorContent size={size} />;
  const image = (
    <img
      className={`max-w-full transition-opacity duration-50 ${isLoaded ? '' : 'opacity-0'}`}
      style={{ ...squareOf(size), objectFit: fit }}
      src={source}
      alt={label}
      draggable={false}
      referrerPolicy="no-referrer"
      onLoad={() => setIsLoaded(true)}
      onError={() => onError(new Error(`The image ${address} can't be shown`))}
    />
  );
  return frameBuilder ? frameBuilder(image, isLoaded) : image;
}

/** Only the server itself is asked in the person's name; any other address the browser loads as it is. */
function useImageSource(address: string, { isPublic, isPerson }: ImageKind) {
  const isOwn = isOwnServer(address, ConfigHolder.apiUrl);
  const [source, setSource] = useState(isOwn ? undefined : address);
  const [hasFailed, setHasFailed] = useState(false);

  const onError = useCallback((error: unknown) => {
    Utils.logFailure(error);
    setHasFailed(true);
  }, []);

  useEffect(() => {
    if (!isOwn) return;
    const image = serverImages.show(address, { isPublic, isPerson });
    let isShown = true;
    image.source.then(
      (loaded) => isShown && setSource(loaded),
      (error) => isShown && onError(error),
    );
    return () => {
      isShown = false;
      image.release();
    };
  }, [address, isOwn, isPublic, isPerson, onError]);

  return { source, hasFailed, onError };
}

interface CircleProps {
  path: string | null;
  size: number;
  isPerson?: boolean;
}

/** The image of a person, unless told otherwise. */
export const CircleAuthorizedImage = ({ path, size, isPerson = true }: CircleProps) => (
  <div className="shrink-0 overflow-hidden rounded-full" style={squareOf(size)}>
    <AuthorizedImage path={path} size={size} fit="cover" prefixBaseUrl isPerson={isPerson} />
  </div>
);

const ErrorContent = ({ size = 0 }: { size?: number }) => (
  <div className="bg-dark-blue/15" style={squareOf(size)} />
);

function squareOf(size: number | undefined) {
  if (size === undefined) return {};
  const edge = `calc(var(--unit) * ${size})`;
  return { width: edge, height: edge };
}
