import { keepTemporary } from './files'

export interface Recording {
  stop(): void
  /** The path of the sound, once it has ended. */
  file: Promise<string>
}

/** What all phones play comes first. */
const types = ['audio/mp4;codecs=mp4a.40.2', 'audio/mp4', 'audio/webm']

/** Records what the microphone hears, for `limit` milliseconds at most; fails when the person does not allow it. */
export async function startRecording(limit: number): Promise<Recording> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true })
  const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type))
  const recorder = new MediaRecorder(stream, { mimeType })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const file = new Promise<string>((resolve) => {
    recorder.onstop = () => {
      for (const track of stream.getTracks()) track.stop()
      const { type } = pieces[0] ?? {}
      resolve(keepTemporary(new Blob(pieces, { type }), type?.includes('mp4') ? 'm4a' : 'webm'))
    }
  })
  await new Promise((resolve) => {
    recorder.onstart = resolve
    recorder.start()
  })
  const stop = () => recorder.state !== 'inactive' && recorder.stop()
  const end = setTimeout(stop, limit)
  void file.then(() => clearTimeout(end))
  return { stop, file }
}
