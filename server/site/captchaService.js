/* global document, window, URL */

// The script that pages load from the captcha service.
const service = new URL(document.currentScript.src).origin

window.Captcha = class {
  constructor(appId, finish, { userLanguage }) {
    this.finish = finish
    this.address = `${service}/captcha/task.html?app=${appId}&language=${userLanguage}`
  }

  /** Lays the task over the page until it is solved or closed. */
  show() {
    const frame = document.createElement('iframe')
    frame.title = 'Captcha'
    frame.style = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0'
    frame.src = this.address
    const hear = ({ source, data }) => {
      if (source !== frame.contentWindow) return
      window.removeEventListener('message', hear)
      frame.remove()
      this.finish(data)
    }
    window.addEventListener('message', hear)
    document.body.append(frame)
  }
}
