/** Readable on a light and on a dark ground. */
export const logo = `<svg xmlns="http://www.w3.org/2000/svg" width="372" height="144" viewBox="0 0 372 144">
  <rect x="12" y="24" width="96" height="96" rx="26" fill="#377BFF"/>
  <path d="M36 54h48M60 54v42" stroke="#fff" stroke-width="13" stroke-linecap="round"/>
  <circle cx="84" cy="94" r="8" fill="#FFA238"/>
  <text x="128" y="96" font-family="Helvetica, Arial, sans-serif" font-size="72" font-weight="700" fill="#377BFF">Tavly</text>
</svg>
`
