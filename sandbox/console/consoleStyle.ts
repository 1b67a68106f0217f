export const consoleStyle = `
:root{color-scheme:light dark;--page:#f3f4f6;--surface:#fff;--line:#e7e8ed;--text:#282828;--quiet:#606677;--accent:#1f47cd;--soft:#e9edfa;--ink:#163292;--bad:#cf2621}
@media (prefers-color-scheme:dark){:root{--page:#111113;--surface:#1d1d1f;--line:#2d2d2f;--text:#f1f1f2;--quiet:#b9b9b9;--accent:#718be0;--soft:#21283e;--ink:#98aae8;--bad:#ed706c}}
*{box-sizing:border-box}
body{margin:0;background:var(--page);color:var(--text);font:15px/1.45 Roboto,system-ui,sans-serif;font-variant-numeric:tabular-nums}
header{position:sticky;top:0;z-index:1;background:var(--surface);border-block-end:1px solid var(--line);padding:12px 16px 0}
h1{margin:0;font-size:20px}
nav{display:flex;gap:4px;overflow-x:auto;scrollbar-width:none}
nav a{padding:12px 10px;color:var(--quiet);text-decoration:none;white-space:nowrap}
main{display:grid;grid-template-columns:repeat(auto-fill,minmax(min(100%,420px),1fr));gap:16px;padding:16px;align-items:start}
section{min-width:0;padding:16px;background:var(--surface);border-radius:16px;scroll-margin-top:100px}
h2{margin:0 0 8px;font-size:17px}
h3{margin:16px 0 4px;font-size:14px;color:var(--quiet);font-weight:500}
ul{margin:0;padding:0;list-style:none;max-height:480px;overflow:auto}
li{padding:10px 0;border-block-start:1px solid var(--line)}
li:first-child{border:0}
li div{display:flex;flex-wrap:wrap;gap:0 8px;justify-content:space-between}
li span,.empty{color:var(--quiet)}
li span{overflow-wrap:anywhere}
li p,.buttons{display:flex;flex-wrap:wrap;gap:6px;margin:8px 0 0}
li p:empty{display:none}
summary{min-height:44px;padding:11px 0;color:var(--ink);font-weight:500;cursor:pointer}
details p{margin:0 0 8px}
button{min-height:44px;padding:0 14px;border:0;border-radius:12px;background:var(--soft);color:var(--ink);font:inherit;font-weight:500;cursor:pointer}
button:focus-visible,input:focus-visible,select:focus-visible,textarea:focus-visible{outline:2px solid var(--accent);outline-offset:1px}
form{display:flex;flex-wrap:wrap;gap:8px;align-items:end;margin:8px 0}
label{flex:1 1 110px;min-width:0;font-size:13px;color:var(--quiet)}
input,select,textarea{display:block;width:100%;min-height:44px;padding:8px 10px;border:1px solid var(--line);border-radius:12px;background:var(--page);color:var(--text);font:inherit;font-size:15px}
pre{margin:4px 0 0;max-height:160px;overflow:auto;font-size:12px;white-space:pre-wrap;overflow-wrap:anywhere;color:var(--quiet)}
#said{position:fixed;inset:auto 16px 16px;max-width:420px;margin:auto;padding:12px 16px;border-radius:12px;background:var(--text);color:var(--page)}
#said:empty{display:none}
#said.bad{background:var(--bad);color:#fff}`;
