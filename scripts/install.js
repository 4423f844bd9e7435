// Brings the machine to the state the next command needs: packages as the lock file names them and,
// with --browser, a Chromium for the browser tests. Does nothing where all is there.
import { execSync } from 'node:child_process'
import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { createHash } from 'node:crypto'

const run = (command) => execSync(command, { stdio: 'inherit' })

const stamp = 'node_modules/.installed'
const lock = createHash('sha256').update(readFileSync('package-lock.json')).digest('hex')
if (!existsSync(stamp) || readFileSync(stamp, 'utf8') !== lock) {
  run('npm ci --no-audit --no-fund --loglevel=error')
  writeFileSync(stamp, lock)
}

if (process.argv.includes('--browser')) {
  const { findChromium } = await import('./chromium.js')
  if (!findChromium()) {
    try {
      run('npx playwright install --with-deps chromium')
    } catch {
      run(`${process.getuid?.() === 0 ? '' : 'sudo '}apt-get install -y chromium chromium-headless-shell`)
    }
  }
}
