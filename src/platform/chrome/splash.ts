/** Takes away the picture of `index.html`, which stands until the first page is drawn. */
export function closeSplash() {
  document.getElementById('splash')?.remove()
}
