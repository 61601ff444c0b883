sed 's/const folder = wanted.get/if (wanted.has("only")) { await server.close(); return; }\n  const folder = wanted.get/' e2e/bench/scene.ts > e2e/bench/scene.tmp.ts
timeout 250 npx tsx e2e/bench/scene.tmp.ts volleyball players=${1:-6} only=1
