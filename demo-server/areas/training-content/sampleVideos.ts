/** The files in `videos/`, by the ids that the video host knows them by. */
const files: Record<string, string> = {
  '5afe0001-7e57-4000-8000-0000000000a1': 'five-steps.webm',
  '5afe0002-7e57-4000-8000-0000000000a2': 'harness.m3u8',
  '5afe0003-7e57-4000-8000-0000000000a3': 'forklift.webm',
}

export const sampleFileOf = (bunnyVideoId: unknown): string | undefined => files[String(bunnyVideoId)]

/** What a sample record says of a video that the host had before. */
export function hostedVideo(file: string) {
  const bunnyVideoId = Object.keys(files).find((id) => files[id] === file)!
  return {
    _class: 'com.halvestor.tulan.model.resource.video.BunnyVideoResource',
    videoProvider: 'BUNNY',
    bunnyVideoId,
    url: `https://player.videohost.example/play/4711/${bunnyVideoId}`,
  }
}
