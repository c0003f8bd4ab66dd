/** Small enough to be searched in a moment, and reduced from more: that takes the noise out of it. */
const longestSide = 800;

/** Takes frames out of a moving picture. It is ready once the first one is there. */
export async function frameTaker(picture: MediaStream): Promise<() => Promise<Blob>> {
  const video = document.createElement('video');
  Object.assign(video, { srcObject: picture, muted: true, playsInline: true });
  await video.play();
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d')!;

  return () => {
    const { videoWidth, videoHeight } = video;
    const scale = Math.min(1, longestSide / Math.max(videoWidth, videoHeight));
    canvas.width = Math.round(videoWidth * scale);
    canvas.height = Math.round(videoHeight * scale);
    context.imageSmoothingQuality = 'high';
    context.drawImage(video, 0, 0, canvas.width, canvas.height);
    return new Promise((resolve, reject) => {
      canvas.toBlob(
        (frame) => (frame ? resolve(frame) : reject(new Error('The camera shows nothing'))),
        'image/jpeg',
      );
    });
  };
}
