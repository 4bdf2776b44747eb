/** Quiet enough for any site. Its colours are those of the client's tokens. */
export const style = `
* { box-sizing: border-box; }
body { margin: 0; background: #fff; color: #132027; font: 14px/20px Inter, system-ui, -apple-system, "Segoe UI", Roboto, sans-serif; }
main { display: grid; gap: 16px; max-width: 768px; margin: 0 auto; padding: 28px; }
h1, p, fieldset { margin: 0; }
h1 { font-size: 20px; line-height: 28px; font-weight: 600; overflow-wrap: anywhere; }
form { display: grid; gap: 16px; }
.heard { position: absolute; clip-path: inset(50%); }
.words { font-size: 16px; line-height: 24px; white-space: pre-line; overflow-wrap: anywhere; }
.asked { display: grid; gap: 6px; min-width: 0; padding: 0; border: 0; }
.asked > span, legend { padding: 0; font-weight: 500; }
.required { color: #ae2d2f; }
input, select, textarea { width: 100%; min-height: 44px; padding: 9px 12px; border: 1px solid #ced6da; border-bottom-color: #828c92; border-radius: 6px; background: #fff; color: inherit; font: inherit; font-size: 16px; line-height: 24px; }
textarea { min-height: 84px; resize: vertical; }
[aria-invalid] { border-color: #ae2d2f; }
.wrong { color: #892122; font-size: 13px; line-height: 18px; }
.options { display: grid; grid-template-columns: repeat(auto-fit, minmax(160px, 1fr)); gap: 10px; padding-block: 4px; }
.options label { display: flex; align-items: center; gap: 10px; min-height: 24px; }
.options input { flex: none; width: 20px; height: 20px; min-height: 0; margin: 0; accent-color: #036589; }
.foot { display: flex; align-items: center; justify-content: space-between; gap: 16px; color: #56626a; font-size: 12px; }
button, .button { display: inline-block; min-height: 44px; padding: 10px 24px; border: 0; border-radius: 6px; background: #036589; color: #fff; font: inherit; font-size: 16px; font-weight: 500; line-height: 24px; text-decoration: none; cursor: pointer; }
button:disabled { background: #5f8ea1; cursor: progress; }
button:hover, .button:hover { background: #01506d; }
:focus-visible { outline: 2px solid #036589; outline-offset: 2px; }
@media (max-width: 480px) { main { padding: 20px; } button { width: 100%; } .foot { flex-wrap: wrap; } }
`
