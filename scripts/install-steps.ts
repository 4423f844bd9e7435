/**
 * What phones show over the app while it is installed from its web page. Each does it in its own way, so this is drawn;
 * what the person taps has a red ring.
 */
const style = `<style>
  #drawn { position: fixed; inset: 0; z-index: 9999; color: #1f2329; font: 16px/1.5 sans-serif; }
  #drawn .bar { display: flex; align-items: center; justify-content: space-between; height: 56px; padding: 0 8px 0 16px; background: #ebedf0; }
  #drawn .bar span { flex: 1; margin-right: 8px; padding: 4px 16px; border-radius: 16px; background: #fff; color: #666b73; }
  #drawn .shade { position: absolute; inset: 0; background: rgb(0 0 0 / 45%); }
  #drawn .sheet { position: absolute; inset: auto 0 0; padding: 12px 16px 32px; border-radius: 16px 16px 0 0; background: #fff; }
  #drawn .menu { position: absolute; top: 52px; right: 8px; width: 180px; padding: 8px; border-radius: 8px; background: #fff; }
  #drawn .dialog { position: absolute; top: 300px; right: 37px; left: 37px; padding: 24px; border-radius: 16px; background: #fff; text-align: center; }
  #drawn .answers { display: grid; grid-template-columns: 1fr 1fr; gap: 12px; margin-top: 24px; }
  #drawn p { margin: 0; padding: 10px 12px; }
  #drawn .tap { border-radius: 12px; outline: 3px solid #d92424; }
  #drawn .desktop { position: absolute; inset: 0; display: grid; grid-template-columns: repeat(4, 1fr); gap: 28px 12px; align-content: end; padding: 24px 24px 96px; background: linear-gradient(#9db8d8, #e8d5c4); text-align: center; font-size: 12px; }
  #drawn .desktop i { display: block; width: 56px; height: 56px; margin: 0 auto 6px; border-radius: 14px; background: rgb(255 255 255 / 55%); }
  #drawn img { display: block; margin: 0 auto; width: 56px; height: 56px; border-radius: 14px; }
</style>`

const rows = (chosen: string, ...names: string[]) =>
  names.map((name) => `<p${name === chosen ? ' class="tap"' : ''}>${name}</p>`).join('')
const bar = (isTapped = false) =>
  `<div class="bar"><span>Vemo</span><p${isTapped ? ' class="tap"' : ''}>•••</p></div>`
const over = (part: 'sheet' | 'menu' | 'dialog', content: string) =>
  `${bar()}<div class="shade"></div><div class="${part}">${content}</div>`
const answers = (...names: [string, string]) => `<div class="answers">${rows(names[1], ...names)}</div>`
const icon = '<img src="/icon-192.png" alt="" />'

/** By the names of their pictures. */
export const installSteps: Record<string, string> = Object.fromEntries(
  Object.entries({
    'install-1': bar(true),
    'install-2': over('sheet', rows('在浏览器打开', '分享', '收藏', '在浏览器打开', '刷新')),
    'install-3': over('sheet', `<b>选择浏览器</b>${rows('浏览器', '浏览器', '其他浏览器')}`),
    'install-4': over('menu', rows('安装应用', '新标签页', '书签', '安装应用', '设置')),
    'install-5': over('dialog', `允许浏览器添加到桌面？${answers('拒绝', '允许')}`),
    'install-6': over('dialog', `${icon}<b>安装 Vemo</b>${answers('取消', '安装')}`),
    'install-7': `<div class="desktop">${'<div><i></i>应用</div>'.repeat(6)}<div class="tap">${icon}Vemo</div><div><i></i>应用</div></div>`,
    'install-apple': over('sheet', rows('添加到主屏幕', '拷贝', '添加书签', '添加到主屏幕')),
  }).map(([name, drawn]) => [name, `<div id="drawn">${style}${drawn}</div>`]),
)
