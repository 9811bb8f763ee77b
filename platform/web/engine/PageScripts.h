// The scripts that the engine adds to each page. Those that call tell() run in a world apart from the page's own.
#pragma once

// Supplies the JavaScript that gives pages a way to reach the program and reports what they do. In
// trusted pages' terms a call becomes a prompt(): in the top frame external.Foo(1, 'a') runs
// prompt('Foo', '["1","a"]'), so each argument arrives as a string, and the script waits for the
// string or null that prompt() returns. pageScript changes what the page's own scripts see, while
// placeScript listens and reports through tell() and ask(). The two meet only in events: print()
// dispatches 'print' on navigation with a frame's index, and placeScript takes -1, which finds no
// frame, as the page itself.
inline constexpr const char* bridgeScript = R"(
if (self == top)
    window.external = new Proxy({}, { get: (_, name) => (...values) => prompt(String(name), JSON.stringify(values.map(String))) });
)";

// Runs in trusted pages, for links with "KeloEvent". A click writes the link's text, the name of a symbol, into its
// address; the right button opens its menu. A script's click does nothing: it would change the product of an order.
inline constexpr const char* eventLinkScript = R"(
const eventLink = event => self == top && event.target.closest?.('a[href^="KeloEvent" i]');
addEventListener('click', event => {
    if (eventLink(event) && !event.isTrusted)
        event.preventDefault();
    else if (eventLink(event))
        eventLink(event).href = 'KeloEvent?' + encodeURIComponent(eventLink(event).textContent.trim());
}, true);
addEventListener('contextmenu', event => eventLink(event)
    && prompt('ShowSymbolMenu', JSON.stringify([eventLink(event).textContent.trim()])), true);
)";

// pageScript runs among the scripts of each page and its frames. %1: the height of the user's screen.
inline constexpr const char* pageScript = R"(
(screenHeight => {
    const printIn = page => () => {
        const { document } = page;
        if (document.contentType == 'application/pdf')  // the user gets the file
            return document.links[0]?.click();
        if (page == top && document.readyState != 'complete')
            return addEventListener('load', () => setTimeout(print));
        // placeScript prints it: the frame with this number, or for -1 the page itself.
        navigation.dispatchEvent(new CustomEvent('print', { detail: Array.from(frames).indexOf(page) }));
    };
    window.print = printIn(window);
    // A frame that its page has only written has no scripts of ours.
    const { get } = Object.getOwnPropertyDescriptor(HTMLIFrameElement.prototype, 'contentWindow');
    Object.defineProperty(HTMLIFrameElement.prototype, 'contentWindow', { get() {
        const page = get.call(this);
        try {
            page.print = printIn(page);
        } catch {}  // another server's
        return page;
    } });
    const { execCommand } = Document.prototype;
    Document.prototype.execCommand = function (name, ...values) {
        return name == 'print' ? !this.defaultView.print() : execCommand.call(this, name, ...values);
    };
    // writeText() copies by execCommand(), which needs a click: an advertisement could replace what the user copies.
    if (self.Clipboard) {
        Clipboard.prototype.writeText = async text => {
            const copy = event => {
                event.preventDefault();  // for 'beforecopy': there is something to copy
                event.stopImmediatePropagation();
                event.clipboardData.setData('text/plain', text);
            };
            const steps = ['beforecopy', 'copy'];
            steps.forEach(step => addEventListener(step, copy, true));
            const isCopied = document.hasFocus() && document.execCommand('copy');
            steps.forEach(step => removeEventListener(step, copy, true));
            if (!isCopied)
                throw new DOMException('without a click', 'NotAllowedError');
        };
        Clipboard.prototype.write = async function ([item]) {
            return this.writeText(await (await item.getType('text/plain')).text());
        };
    }
    BeforeUnloadEvent.prototype.preventDefault = function () { this.returnValue = 'stay'; };  // Debian 12 needs it
    // The file pickers are refused, and pages take that for the user's own 取消. Without them they offer a usual file.
    for (const name of ['showSaveFilePicker', 'showOpenFilePicker', 'showDirectoryPicker'])
        delete window[name];
    // Without a click a page adds no step to the way back: among many the user would never find out of it.
    const { pushState, replaceState } = History.prototype;
    History.prototype.pushState = function (...step) {
        (navigator.userActivation.hasBeenActive ? pushState : replaceState).apply(this, step);
    };
    // The page's screen is as low as the page, see Arrange, and sites would take that for a phone's.
    for (const height of ['height', 'availHeight'])
        Object.defineProperty(Screen.prototype, height, { get: () => screenHeight });
})(%1);
)";

// placeScript runs in each page and its frames. It tells when the page begins, and its address, which the view may not
// have yet. It also tells when the user is at a list or a date: without a caret, their keys would go to the symbol box.
inline constexpr const char* placeScript = R"(
// Tells frames apart by their places, as few have names.
var placeOf = frame => frame == frame.parent ? '' : placeOf(frame.parent) + ' ' + [].indexOf.call(frame.parent, frame);
if (self == top) {
    tell(performance.navigation.type == 1 ? 'PageReloads' : 'PageBegins', location.href);
    // Before that the engine drops each click.
    new PerformanceObserver(paints => paints.getEntriesByName('first-contentful-paint').length && tell('PageShows'))
        .observe({ type: 'paint', buffered: true });
    addEventListener('load', () => {
        tell('PageIsComplete');
        setTimeout(() => tell('PageShows'), 200);  // an empty page is never painted
    });
} else {
    tell('FrameBegins', placeOf(self));
    addEventListener('formdata', () => addEventListener('beforeunload', () => tell('FrameLeaves', placeOf(self))));
    document.addEventListener('selectionchange', () => tell('FrameMarks', String(getSelection()).slice(0, 1)));
    addEventListener('dragstart', event => event.preventDefault());  // a drag would leave the frame deaf to clicks
}
// Until Qt 6.8 the engine takes no further turn of the wheel after one over another site's frame. So the page is asked
// first, and such a frame scrolls itself, or the page around it. `place`: the spot under the mouse, and the way down.
var turn = place => {
    const [x, y, down] = place, spot = document.elementFromPoint(x, y), before = scrollY;
    if (spot?.contentWindow) {
        const { left, top } = spot.getBoundingClientRect();
        spot.contentWindow.postMessage({ turnedTo: [x - left, y - top, down] }, '*');
    } else if (spot && [...location.ancestorOrigins].every(site => site == origin)) {
        tell('Turns');
    } else {
        scrollBy(0, down);
        scrollY == before && self != top && parent.postMessage({ turnedTo: [-1, -1, down] }, '*');
    }
};
// Ends what a page loads that the user has left, and what its frames load: they could take all connections.
var halt = () => {
    stop();
    Array.from(frames, frame => frame.postMessage({ halts: true }, '*'));
};
addEventListener('message', event => {
    event.data?.halts && event.source == parent && halt();
    if (event.data?.turnedTo) {
        event.stopImmediatePropagation();
        // Only the page around a frame knows the spot. Others could turn the number in a field.
        turn(event.source == parent && self != top ? event.data.turnedTo : [-1, -1, event.data.turnedTo[2]]);
    }
}, true);
// A form's answer may look for its result at its own address. Only reload() sends the form again, and may pay again.
navigation.addEventListener('navigate', way => {
    self == top && !way.destination.sameDocument && tell('PageGoes');
    if (way.navigationType == 'reload' && !document.querySelector('meta[http-equiv="refresh" i]')
        && ask('Reloads ' + location) == null)
        way.preventDefault();
    // Nothing else tells whose file stands in its own address. Another site's frame makes none: top.document fails.
    way.destination.url.startsWith('data:') && top.document && tell('MakesFile');
});
// Returns the text of a page or shadow tree as it is, with what scripts have styled, shown and drawn in it, what was
// typed, and its frames. Where the copies are made, nothing is loaded: a server could give another picture.
const textOf = root => {
    const rulesOf = sheet => Array.from(sheet.cssRules, rule => rule.cssText).join('');
    const place = document.implementation.createHTMLDocument(), all = place.createElement('p');
    all.append(...[...root.childNodes].filter(node => node != root.doctype).map(node => place.importNode(node, true)));
    const copies = all.querySelectorAll('*');
    root.querySelectorAll('*').forEach((part, number) => {
        const { value: defaultValue, checked: defaultChecked, selected: defaultSelected } = part;
        const copy = Object.assign(copies[number], { loading: 'eager', defaultValue, defaultChecked, defaultSelected });
        try {
            if (part.contentDocument)
                copy.srcdoc = textOf(part.contentDocument);
            else if (part.sheet)
                copy.textContent = rulesOf(part.sheet);
            else if (part.shadowRoot)
                copy.insertAdjacentHTML('afterbegin',
                    `<template shadowroot=open shadowrootmode=open>${textOf(part.shadowRoot)}</template>`);
            else if (part.matches('canvas, img')) {
                const { naturalWidth: width = part.width, naturalHeight: height = part.height } = part;
                const drawing = Object.assign(document.createElement('canvas'), { width, height });
                drawing.getContext('2d').drawImage(part, 0, 0);
                copy.outerHTML = copy.outerHTML.replace(/\w+/, `img srcset="" src="${drawing.toDataURL()}"`);
            }
        } catch {}  // another server's
    });
    return `<base href="${root.baseURI}">${all.innerHTML}<style>${root.adoptedStyleSheets.map(rulesOf).join('')}</style>`;
};
// The engine prints only whole pages, and one with a PDF in a frame as that PDF. So a text stands in for these. Others
// are printed only when their script has ended, and by then many have changed or closed. But while an empty frame waits
// for its own print, the engine goes on with the page's: two frames lead it to the end.
navigation.addEventListener('print', ({ detail }) => {
    const page = frames[detail] ?? window;
    page.dispatchEvent(new Event('beforeprint'));
    const answer = page == top ? ask('Prints') : 'text';
    if (answer == 'text') {
        // Its scripts would pay again there.
        const alone = `<meta http-equiv=Content-Security-Policy content="script-src 'none'; frame-src 'none'">`;
        const text = new Blob([alone + textOf(page.document)], { type: 'text/html; charset=utf-8' });
        tell('TextPrints', URL.createObjectURL(text));
        return page.dispatchEvent(new Event('afterprint'));
    }
    for (let step = 0; answer != null && step < 2; ++step) {
        const frame = document.documentElement.appendChild(document.createElement('iframe'));
        frame.hidden = true;
        frame.contentWindow.print();
        frame.remove();
    }
});
// The engine ends, with all pages, when one hangs while it is printed. So the page's scripts for paper run before. And
// Debian 12's cuts through lines of columns higher than a sheet, and drops columns of a table wider than it.
addEventListener('beforeprint', event => {
    if (!event.isTrusted)
        return;
    event.stopImmediatePropagation();
    const { style } = document.documentElement, { width } = style;
    style.width = '700px';  // that of an upright sheet
    const tables = [...document.querySelectorAll('table')];
    const widest = tables.reduce((most, table) => Math.max(most, table.offsetWidth + 100), 0);
    style.width = width;
    look.cssRules[0].style.size = widest > 850 ? `${widest}px ${widest * 0.7}px` : '';  // of '@page'
    for (const part of document.querySelectorAll('*'))
        part.toggleAttribute('data-high-columns',
            part.offsetHeight > 1000 && /flex|grid/.test(getComputedStyle(part).display));
});
// A form can also send its data to another frame, often a hidden one. Its own `target` may be a field of that name.
addEventListener('formdata', ({ target: { attributes } }) => {
    const name = attributes.target?.value, page = name && [self, parent, top, opener].find(page => page?.[name]?.window);
    page && tell(page == opener ? 'OpenersFrameLeaves' : 'FrameLeaves', placeOf(page[name]));
});
// A click on an empty spot, with the usual cursor, chooses nothing. Elements with a hyphen in their name hide links.
addEventListener('click', event => {
    const [spot] = event.composedPath();
    const isControl = !/auto|wait|progress/.test(getComputedStyle(spot).cursor) || /-/.test(spot.localName);
    event.isTrusted && (isControl || spot.closest('[onclick]')) && tell('UserActs');
}, true);
// A label that also presses its field asks twice for a file, and the engine would lose the one that the user chooses.
addEventListener('click', event => event.target.type == 'file' && (document.isAsking ? event.preventDefault()
    : document.isAsking = setTimeout(() => document.isAsking = 0)), true);
// A step back asks first, since what was typed would be gone. The page's own ways come with 'navigate' before it.
addEventListener('input', event => event.isTrusted && (tell('UserActs'), document.hasTyped = true), true);
navigation.addEventListener('navigate', () => document.hasTyped = false);
addEventListener('beforeunload', event => document.hasTyped && top.document.isStep && (event.returnValue = 'typed'));
// A step back within a page begins no other one.
addEventListener('popstate', step => step.isTrusted && tell('PageSteps'));
// The engine shows PDFs only in frames, and its viewer can neither save nor print them.
if (document.contentType == 'application/pdf')
    addEventListener('load', () => {
        tell('FrameHasPdf', 1);
        addEventListener('pagehide', () => tell('FrameHasPdf', -1));
        document.onmouseover = document.onmouseout = ({ type }) => tell('MouseIsAtPdf', type == 'mouseover' ? 1 : '');
        const file = document.body.appendChild(document.createElement('a'));  // onclick: `data:` frames lack 'navigate'
        Object.assign(file, { href: location, download: '', textContent: pdfLink, onclick: () => tell('MakesFile') });
        file.style = 'position: fixed; right: 24px; bottom: 24px; padding: 8px 16px; background: #1a73e8; color: white';
    });
else
    new MutationObserver(() => document.querySelectorAll(
        '[type="application/pdf"], embed[src*=".pdf" i]:not([type]), object[data*=".pdf" i]:not([type])')
        .forEach(part => Object.assign(part, { type: 'text/html', src: part.src })))
        .observe(document, { childList: true, subtree: true });
// keepCopied: for seconds after a click, a page could otherwise replace what the user copies in another one.
const keepCopied = event => document.hasFocus() || [event.preventDefault(), event.stopImmediatePropagation()];
['beforecopy', 'beforecut', 'copy', 'cut'].forEach(way => addEventListener(way, keepCopied, true));
addEventListener('focusout', () => tell('UserIsAt', ''));
addEventListener('focusin', event => tell('UserIsAt',
    event.target.matches('select, [type=date], [type=time], [type=month]') ? 'choice' : ''));
// A press on the arrow of a field with suggestions would take its caret, and lose the letters that are typed next.
const look = new CSSStyleSheet();
look.replaceSync('@page {} [list]::-webkit-calendar-picker-indicator { display: none !important }'
    + '@media print { [data-high-columns] { display: block !important } }');
document.adoptedStyleSheets = [look];
)";

// postScript sends data from an empty page at their address, since a view loads none with data. %1: them in Base64.
inline constexpr const char* postScript = R"(
const request = new XMLHttpRequest();
request.open('POST', location);
request.setRequestHeader('Content-Type', 'application/x-www-form-urlencoded');
request.onload = () => request.status < 300 && request.responseURL == location.href.split('#')[0]
    ? tell('Answered', request.responseText) : location.replace(request.responseURL);
request.onerror = () => tell('GotNoAnswer');
request.send(Uint8Array.from(atob('%1'), letter => letter.charCodeAt()));
)";
