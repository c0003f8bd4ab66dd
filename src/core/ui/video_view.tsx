import { useEffect, useRef } from 'react';

interface VideoViewProps {
  stream: MediaStream;
  fit: string;
  testId?: string;
  onFirstPicture?: () => void;
}

/** A moving picture. Its sound is heard elsewhere, also while no screen shows it. */
export function VideoView({ stream, fit, testId, onFirstPicture }: VideoViewProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    video.current!.srcObject = stream;
  }, [stream]);
  return (
    <video
      ref={video}
      className={`size-full ${fit}`}
      data-testid={testId}
      autoPlay
      muted
      playsInline
      onLoadedData={onFirstPicture}
    />
  );
}
