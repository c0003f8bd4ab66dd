import { useEffect, useState } from 'react';
import Cropper from 'react-easy-crop';
import { useLocalizations } from '@/core/domain/use_controller';
import type { PictureArea } from '@/platform/display_readers/display_readers';

const mostZoom = 4;

interface PictureFrameProps {
  picture: Blob;
  /** Width divided by height. */
  aspectRatio: number;
  onFramed: (area: PictureArea) => void;
  /** The file is no picture that this phone knows. */
  onUnreadable: () => void;
}

/** A picture to move and enlarge behind a frame: with two fingers, or with one on the slider. */
export function PictureFrame({ picture, aspectRatio, onFramed, onUnreadable }: PictureFrameProps) {
  const texts = useLocalizations();
  const address = useAddress(picture);
  const [place, setPlace] = useState({ x: 0, y: 0 });
  const [zoom, setZoom] = useState(1);
  return (
    <>
      <Cropper
        image={address}
        aspect={aspectRatio}
        crop={place}
        zoom={zoom}
        maxZoom={mostZoom}
        showGrid={false}
        mediaProps={{ onError: onUnreadable }}
        onCropChange={setPlace}
        onZoomChange={setZoom}
        onCropAreaChange={({ x, y, width, height }) =>
          onFramed({ x: x / 100, y: y / 100, width: width / 100, height: height / 100 })
        }
      />
      <input
        className="absolute inset-x-32 bottom-0 h-48 accent-readable-blue"
        type="range"
        min={1}
        max={mostZoom}
        step={0.1}
        value={zoom}
        aria-label={texts.text('measurementOcrScreen.enlarge')}
        onChange={({ currentTarget }) => setZoom(Number(currentTarget.value))}
      />
    </>
  );
}

/** The digits as they were read. */
export function ReadPicture({ picture, className }: { picture: Blob; className: string }) {
  const address = useAddress(picture);
  return <img className={`bg-white object-contain ${className}`} src={address} alt="" />;
}

/** A picture as the page can show it while it lies in memory. */
function useAddress(picture: Blob): string | undefined {
  const [address, setAddress] = useState<string>();
  useEffect(() => {
    const made = URL.createObjectURL(picture);
    setAddress(made);
    return () => URL.revokeObjectURL(made);
  }, [picture]);
  return address;
}
