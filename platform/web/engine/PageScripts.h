// The scripts that the engine adds to each page. Those that call tell() run apart from the page's own, in the engine's
// "application world".
#pragma once

inline constexpr const char* bridgeScript = R"(
if (self == top)
    window.external = new Proxy({}, { get: (_, name) => (...values) => prompt(String(name), JSON.stringify(values.map(String))) });
)";

// Runs in trusted pages, for links with "KeloEvent". A click writes the link's text, the name of a symbol, into its
// address; the right button opens the symbol's menu. A script's click does nothing: it would change the product in the
// order form while the user is about to send an order.
inline constexpr const char* eventLinkScript = R"(
const eventLink = event => self == top && event.target.closest?.('a[href^="KeloEvent" i]');
addEventListener('click', event => {
    if (eventLink(event) && !event.isTrusted)
        event.preventDefault();
    else if (eventLink(event))
        eventLink(event).href = 'KeloEvent?' + encodeURIComponent(eventLink(event).textContent.trim());
}, true);
addEventListener('contextmenu', event => {
    if (eventLink(event))
        tell('ShowSymbolMenu', JSON.stringify([eventLink(event).textContent.trim()]));
}, true);
)";

// pageScript runs among the scripts of each page and its frames.
inline constexpr const char* pageScript = R"(
(() => {
    // A page that calls print() while it loads is printed only when it is complete. So close() waits a moment: a receipt
    // that closes at once would not be printed at all.
    const { close } = window;
    window.close = () => setTimeout(close);
    // placeScript copies the page before its script goes on: it may change or close then.
    window.print = () => {
        if (document.readyState != 'complete')
            return addEventListener('load', () => setTimeout(print));
        if (document.contentType == 'application/pdf')  // can't be copied, so the user gets the file
            return Object.assign(document.createElement('a'), { href: location, download: '' }).click();
        navigation.dispatchEvent(new Event('print'));  // what listens in the window itself ends when it is written anew
    };
    const { execCommand } = Document.prototype;
    Document.prototype.execCommand = function (name, ...values) {
        return name == 'print' ? !this.defaultView.print() : execCommand.call(this, name, ...values);
    };
    // Pages copy as execCommand does, which needs a click: the engine's own way needs none once it is allowed, and a page
    // could replace what the user copies elsewhere.
    const copy = async text => {
        const put = event => (event.clipboardData.setData('text/plain', text), event.preventDefault());
        addEventListener('copy', put);
        const isCopied = document.execCommand('copy');
        removeEventListener('copy', put);
        if (!isCopied)
            throw new DOMException('no click', 'NotAllowedError');
    };
    if (self.Clipboard)
        Object.assign(Clipboard.prototype, {
            writeText: copy, write: async ([item]) => copy(await (await item.getType('text/plain')).text()) });
    // The file pickers are refused, and pages take that for the user's own 取消. Without them they offer a usual file.
    for (const name of ['showSaveFilePicker', 'showOpenFilePicker', 'showDirectoryPicker'])
        delete window[name];
    // Without a click a page adds no step to the way back: among many the user would never find out of it.
    const { pushState, replaceState } = History.prototype;
    History.prototype.pushState = function (...step) {
        (navigator.userActivation.hasBeenActive ? pushState : replaceState).apply(this, step);
    };
})();
)";

// placeScript runs in each page and its frames. It tells when the page begins, and its address, since the view may
// still have that of the page before. It also tells when the page has been drawn: a file that it asks for later is not
// what the user has opened. And it tells when the user is at a list or a date: they have no caret, so keys that set
// them would go to the symbol box.
inline constexpr const char* placeScript = R"(
if (self == top) {
    tell(performance.navigation.type == 1 ? 'PageReloads' : 'PageBegins', location.href);
    // Before that the engine drops each click.
    new PerformanceObserver(paints => paints.getEntriesByName('first-contentful-paint').length && tell('PageShows'))
        .observe({ type: 'paint', buffered: true });
    addEventListener('load', () => {
        tell('PageIsComplete', location.href);
        setTimeout(() => tell('PageShows'), 200);  // an empty page is never painted
    });
} else {
    tell('FrameBegins');
    addEventListener('formdata', () => addEventListener('beforeunload', () => tell('FrameLeaves')));
}
// A form's answer may look for its result at its own address. Only reload() would send the form again.
navigation.addEventListener('navigate', way => way.navigationType == 'reload'
    && !document.querySelector('meta[http-equiv="refresh" i]') && tell('Reloads'));
navigation.addEventListener('print', () => tell('Prints', copyForPaper()));
// A form can also send its data to a frame, often a hidden one.
addEventListener('formdata', ({ target }) => target.target
    && document.querySelector(`iframe[name="${CSS.escape(target.target)}"]`) && tell('FrameLeaves'));
// Who clicks on an empty spot has chosen nothing. Only the cursor tells it from a link or button. An element of the
// page's own kind, which has a hyphen in its name, can hide what was hit in it.
addEventListener('click', event => {
    const [spot] = event.composedPath();
    const isControl = !/auto|wait|progress/.test(getComputedStyle(spot).cursor) || /-/.test(spot.localName);
    if (event.isTrusted && (isControl || spot.closest('[onclick]')))
        tell('UserActs');
}, true);
addEventListener('input', event => event.isTrusted && tell('UserActs'), true);
// A step back within a page begins no other one.
addEventListener('popstate', step => step.isTrusted && tell('PageSteps'));
// Nothing else tells whose file it is that has its content in its address.
navigation.addEventListener('navigate', way => way.destination.url.startsWith('data:') && tell('MakesFile'));
addEventListener('focusout', () => tell('UserIsAt', ''));
addEventListener('focusin', event => tell('UserIsAt',
    event.target.matches('select, [type=date], [type=time], [type=month]') ? 'choice' : ''));
// A press on the arrow of a field with suggestions would take its caret, and lose the letters that are typed next.
const look = new CSSStyleSheet();
look.replaceSync('[list]::-webkit-calendar-picker-indicator { display: none !important }');
document.adoptedStyleSheets = [look];
)";

// copyForPaper returns the text of a copy of what the page shows in its style for paper. Rich text knows only lines and
// tables: what stands side by side becomes cells, or two numbers would read as one. Each field is replaced by what it
// shows: this is no part of the text, which has all choices of a list instead. The copy also lacks #look, in which a
// script of the content server keeps the client's colours.
inline constexpr const char* paperScript = R"(
var copyForPaper = () => {
    const paper = document.implementation.createHTMLDocument();
    const make = (name, values) => Object.assign(paper.createElement(name), values);
    const unseen = 'noscript, form button, input:is([type=submit], [type=button], [type=reset], [type=image]), video,'
        + 'audio, svg title, details:not([open]) > :not(summary)';
    const textOf = field => field.matches('select')
        ? Array.from(field.selectedOptions, choice => choice.label).join(', ')
        : /checkbox|radio/.test(field.type) ? (field.checked ? '☑' : '☐')
        : getComputedStyle(field).webkitTextSecurity == 'none' ? field.value
        : '•'.repeat(field.value.length);  // a password, or what the page hides like one
    let lettersLeft = 2_000_000;  // for pictures: a longer copy would lose its end
    // pictureOf returns a picture as the page shows it, and of a drawing the shapes that make up barcodes.
    const pictureOf = part => {
        const { left, top, width, height } = part.getBoundingClientRect();
        const dots = part.matches('img') ? 1 : 3;  // many photos would take too long
        const canvas = make('canvas', { width: width * dots, height: height * dots });
        const pen = canvas.getContext('2d');
        pen.setTransform(dots, 0, 0, dots, -left * dots, -top * dots);
        const place = pen.getTransform();
        pen.fillStyle = 'white';
        pen.fillRect(left, top, width, height);
        for (const shape of part.querySelectorAll(':is(path, rect):not(defs *, symbol *, clipPath *, mask *)')) {
            const { fill: fillStyle, stroke: strokeStyle, strokeWidth, opacity: globalAlpha } = getComputedStyle(shape);
            const { x, y, width, height } = shape.getBBox();
            const outline = new Path2D(shape.getAttribute('d') ?? `M${x} ${y}h${width}v${height}h${-width}z`);
            pen.setTransform(place.multiply(shape.getScreenCTM()));
            pen.fillStyle = pen.strokeStyle = 'transparent';  // stays where the shape has no colour
            Object.assign(pen, { fillStyle, strokeStyle, lineWidth: parseFloat(strokeWidth), globalAlpha });
            pen.fill(outline);
            pen.stroke(outline);
        }
        try {
            if (!part.matches('svg'))
                pen.drawImage(part, left, top, width, height);
            const src = canvas.toDataURL('image/jpeg');
            lettersLeft -= src.length;
            // Without a letter before it, Qt puts a picture into the block above.
            return lettersLeft > 0 ? make('span', { innerHTML: `&#8203; <img src='${src}' width='${width}'>` }) : '';
        } catch {
            return '';  // another server's can't be read
        }
    };
    const gapOf = ({ display, margin, padding }) => display + margin + padding == 'inline0px0px' ? '' : ' ';
    // signOf returns what only the page's style puts before or after a text, such as the minus sign of an amount.
    const signOf = (part, place) => {
        const style = getComputedStyle(part, place);
        const content = style.content.replace(/url\(".*?"\)|[\ue000-\uf8ff]/g, '');  // icons
        const text = content.split('"').filter((_, at) => at % 2).join('');
        return style.visibility == 'visible' && text ? gapOf(style) + text + gapOf(style) : '';
    };
    // makeRow puts blocks that stand side by side into the cells of a table, as far apart as the page shows them.
    const makeRow = (blocks, area) => {
        const table = make('table', { width: '100%', cellSpacing: 0, cellPadding: 3 });
        const row = table.insertRow();
        blocks[0].block.before(table);
        let { left } = area;
        for (const { block, place, align } of blocks) {
            const cell = row.insertCell();
            cell.width = `${Math.round((place.right - left) / (area.width || innerWidth) * 100)}%`;
            cell.align = place.left - left > place.width ? 'right' : align;
            cell.style.whiteSpace = block.textContent.trim().length < 12 ? 'nowrap' : '';
            cell.append(block);
            left = place.right;
        }
    };
    const range = document.createRange();
    const copy = part => {
        const style = getComputedStyle(part);
        const frame = part.contentDocument;
        const isShut = part.matches('frame, iframe')  // another server's can't be read
            ? !frame || style.visibility != 'visible' || Math.min(part.clientWidth, part.clientHeight) < 2
            : style.overflow == 'hidden' && (style.maxHeight == '0px' || style.position + style.width == 'absolute1px');
        // Many pages hide the box that was chosen, and draw one of their own.
        if (((style.display == 'none' || isShut) && !part.checked) || part.matches(unseen))
            return '';
        const isVisible = style.visibility == 'visible' && part.open !== false;  // false: shows its heading only
        if (part.matches('input, textarea, select'))
            return make('span', { innerText: isVisible ? ` ${textOf(part)} ` : '' });
        const picture = isVisible && part.matches('img, canvas, svg') ? pictureOf(part) : '';
        if (part.matches('img, canvas'))
            return picture;
        const whole = frame || part.matches('dl, dt, dd') ? make('div') : paper.importNode(part);
        const gap = part.matches('td, th') || /inline/.test(style.display) ? gapOf(style) : '';
        whole.append(gap, picture, signOf(part, '::before'));
        const shown = frame?.body ?? part;
        const slotted = part.assignedNodes?.() ?? [];
        const rows = [];
        for (const node of slotted.length ? slotted : (part.shadowRoot ?? shown).childNodes) {
            const made = node.matches ? copy(node) : isVisible && node.nodeType == 3 ? node.data : '';
            const { display, textAlign: align } = node.matches ? getComputedStyle(node) : style;
            const isBlock = node.matches ? !/inline|contents|none|ruby/.test(display)
                : /^(flex|grid)/.test(display) && node.data.trim();
            if (made === '' || !isBlock || part.matches('html, table, thead, tbody, tfoot, tr')) {
                whole.append(made);
                continue;
            }
            const block = make('div');
            block.append(made);
            whole.append(block);
            range.selectNodeContents(node);
            const place = (node.matches ? node : range).getBoundingClientRect();
            const last = rows[0]?.at(-1).place;
            if (!last || place.top >= last.bottom || place.left < last.right - 1)
                rows.unshift([]);
            rows[0].push({ block, place, align });
        }
        // Each further table around a table doubles the time that Qt takes.
        for (const row of rows)
            if (row.length > 1 && !row.some(({ block }) => block.querySelector('table table')))
                makeRow(row, shown.getBoundingClientRect());
        whole.append(signOf(part, '::after'), gap);
        return whole;
    };
    // Gives the page its style for paper, or takes it back.
    const swapStyles = (rules = document.styleSheets) => Array.from(rules, rule => {
        if (rule.media)
            rule.media.mediaText = rule.media.mediaText.replace(/print|screen/g, m => m == 'print' ? 'screen' : 'print');
        try {
            swapStyles(rule.cssRules ?? []);
        } catch {}  // another server's sheet can't be read
    });
    dispatchEvent(new Event('beforeprint'));
    const styles = Array.from(document.querySelectorAll('style:not(#look)'), style => style.outerHTML);
    const scrolled = Array.from(document.querySelectorAll('*'), part => [part, part.scrollLeft, part.scrollTop]);
    swapStyles();
    try {
        return styles.join('') + copy(document.documentElement).outerHTML;
    } finally {
        swapStyles();
        // Laid out for paper, the page may have been too short for its place.
        scrolled.forEach(([part, left, top]) => part.scrollTo({ left, top, behavior: 'instant' }));
        dispatchEvent(new Event('afterprint'));
    }
};
)";

// postScript sends data from an empty page at the address that is to get them, since a view can't load an address with
// data. %1: the data in Base64.
inline constexpr const char* postScript = R"(
fetch(location, { method: 'POST', headers: { 'Content-Type': 'application/x-www-form-urlencoded' },
                  body: Uint8Array.from(atob('%1'), letter => letter.charCodeAt()) }).then(async answer => {
    const charset = /charset=([\w-]+)/i.exec(answer.headers.get('Content-Type'));
    if (answer.redirected || !answer.ok)
        location.replace(answer.url);
    else
        tell('Answered', new TextDecoder(charset ? charset[1] : 'utf-8').decode(await answer.arrayBuffer()));
}, () => tell('GotNoAnswer'))
)";
