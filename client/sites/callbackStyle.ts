/** The colours that are not the company's are those of our tokens. */
export const style = `
* { box-sizing: border-box; margin: 0; }
[hidden] { display: none !important; }
.widget { all: initial; position: fixed; z-index: 2147483000; display: flex; flex-direction: column; align-items: flex-end; gap: 14px; inset: auto 28px 28px auto; color: #132027; font: 14px/20px Inter, system-ui, -apple-system, "Segoe UI", Roboto, sans-serif; }
.widget[data-position$="_left"], .widget[data-position*="_left_"] { align-items: flex-start; inset-inline: 28px auto; }
.widget[data-position="call_bottom_center"] { align-items: center; inset-inline: 50% auto; transform: translateX(-50%); }
.widget[data-position$="_top"] { flex-direction: column-reverse; inset-block: 28px auto; }
.widget[data-position$="t_center"] { flex-direction: row; align-items: center; inset-block: 50% auto; transform: translateY(-50%); }
.widget[data-position="call_left_center"] { flex-direction: row-reverse; }
/* On a phone it is as wide as the screen, and lies over the page. */
.widget { pointer-events: none; }
.widget > * { pointer-events: auto; }
.opener { display: grid; place-items: center; width: 60px; height: 60px; padding: 0; border: 0; border-radius: 50%; background: var(--main); color: var(--font); box-shadow: 0 8px 24px rgb(19 32 39 / 26%); cursor: pointer; }
.opener::before { width: 26px; height: 26px; background: currentcolor; content: ""; mask: var(--picture) center / contain no-repeat; --picture: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23000' stroke-width='1.75' stroke-linecap='round' stroke-linejoin='round'%3E%3Cpath d='M5 4h4l2 5l-2.5 1.5a11 11 0 0 0 5 5l1.5 -2.5l5 2v4a2 2 0 0 1 -2 2a16 16 0 0 1 -15 -15a2 2 0 0 1 2 -2'/%3E%3C/svg%3E"); }
.opener[aria-expanded="true"]::before { --picture: url("data:image/svg+xml,%3Csvg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 24 24' fill='none' stroke='%23000' stroke-width='1.75' stroke-linecap='round'%3E%3Cpath d='M18 6l-12 12M6 6l12 12'/%3E%3C/svg%3E"); }
section { width: 336px; max-height: calc(100vh - 130px); overflow: auto; border-radius: 12px; background: #fff; box-shadow: 0 0 0 1px rgb(19 32 39 / 8%), 0 16px 40px rgb(19 32 39 / 24%); }
h2 { padding: 18px 20px 16px; background: var(--main); color: var(--font); font-size: 18px; font-weight: 600; line-height: 26px; overflow-wrap: anywhere; }
form { display: grid; gap: 14px; padding: 18px 20px 20px; }
.when { display: grid; grid-template-columns: 1fr 1fr; padding: 2px; border-radius: 6px; background: #e9edf0; }
.when:empty { display: none; }
.when label { display: grid; cursor: pointer; }
.when input { position: absolute; opacity: 0; }
.when span { padding: 8px; border-radius: 5px; color: #56626a; font-weight: 500; text-align: center; }
.when :checked + span { background: #fff; box-shadow: 0 1px 2px rgb(19 32 39 / 20%); color: #132027; }
.time { display: grid; grid-template-columns: 1.25fr 1fr; gap: 8px; }
form > input, select { width: 100%; min-width: 0; height: 44px; padding: 0 12px; border: 1px solid #ced6da; border-bottom-color: #828c92; border-radius: 6px; background: #fff; color: inherit; font: inherit; font-size: 16px; }
::placeholder { color: #56626a; opacity: 1; }
[role="alert"] { color: #892122; }
[role="alert"]:empty { display: none; }
.send { height: 44px; border: 0; border-radius: 6px; background: var(--main); color: var(--font); font: inherit; font-size: 16px; font-weight: 500; cursor: pointer; }
.send:disabled { opacity: 0.6; cursor: default; }
.thanks { padding: 24px 20px; outline: 0; font-size: 16px; line-height: 24px; text-align: center; }
.thanks::before { display: block; width: 40px; height: 40px; margin: 0 auto 12px; border-radius: 50%; background: #e6f4ea; color: #1d6b3a; font-size: 22px; line-height: 40px; content: "✓" / ""; }
.clock { padding-top: 12px; font-size: 32px; font-variant-numeric: tabular-nums; font-weight: 600; text-align: center; }
:focus-visible, .when :focus-visible + span { outline: 2px solid #036589; outline-offset: 2px; }
@media (max-width: 700px) {
  .widget[data-position] { inset-inline: 12px; transform: none; }
  .widget[data-position$="t_center"] { flex-direction: column; align-items: flex-end; transform: translateY(-50%); }
  .widget[data-position="call_left_center"] { align-items: flex-start; }
  section { width: 100%; }
}
`
