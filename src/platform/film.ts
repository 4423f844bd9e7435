import { BlobSource, BufferTarget, Conversion, Input, Mp4OutputFormat, Output, QTFF } from 'mediabunny'

/** The same film in an mp4. Nothing is encoded anew; fails where an mp4 cannot hold its pictures or sound. */
export async function toMp4(film: File) {
  const target = new BufferTarget()
  const conversion = await Conversion.init({
    input: new Input({ source: new BlobSource(film), formats: [QTFF] }),
    output: new Output({ format: new Mp4OutputFormat(), target }),
    copy: { mode: 'forced' },
    showWarnings: false,
  })
  if (!conversion.isValid) throw new Error('not for an mp4')
  await conversion.execute()
  return new File([target.buffer!], 'film.mp4', { type: 'video/mp4' })
}
