const back = document.querySelector('button')
back.hidden = parent === window
back.onclick = () => parent.postMessage([{ action: 'eval', content: 'navigateBack()' }], '*')
