/** A form that gets no further for so long is given up. */
const patience = 30_000

/** Sends a form, and tells meanwhile which part of it has gone. Without an answer the status is 0. */
export const sendForm = (
  url: string | URL,
  form: FormData,
  headers: [name: string, value: string][],
  onProgress?: (part: number) => void,
) =>
  new Promise<{ status: number; text: string }>((resolve) => {
    // Only this kind of request tells that it gets on.
    const request = new XMLHttpRequest()
    let stalled = setTimeout(() => request.abort(), patience)
    request.upload.onprogress = ({ loaded, total }) => {
      clearTimeout(stalled)
      stalled = setTimeout(() => request.abort(), patience)
      onProgress?.(loaded / total)
    }
    request.onloadend = () => {
      clearTimeout(stalled)
      resolve({ status: request.status, text: request.responseText })
    }
    request.open('POST', url)
    for (const header of headers) request.setRequestHeader(...header)
    request.send(form)
  })
