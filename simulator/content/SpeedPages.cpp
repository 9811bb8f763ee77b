// How fast the connection to the servers is, measured by the reader's own browser.
#include "simulator/content/Html.h"

namespace Content {
namespace {

constexpr std::size_t sampleBytes = 4 << 20;

constexpr const char* script = R"(<script>
addEventListener('load', async () => {
  const out = document.getElementById('speed'), start = performance.now();
  await fetch('/speedtest/ping');
  const delay = performance.now() - start, from = performance.now();
  const bytes = (await (await fetch('/speedtest/data')).arrayBuffer()).byteLength;
  const seconds = (performance.now() - from) / 1000;
  out.textContent = '延遲 ' + delay.toFixed(1) + ' 毫秒，下載 ' + (bytes * 8 / seconds / 1e6).toFixed(1) + ' Mbps';
});
</script>)";

Reply SpeedTest(const Request&)
{
    Reply page = Document("測速連線", Heading("測速連線") + Paragraph("測速中，請稍候…"));
    const std::size_t text = page.body.find("測速中");
    page.body.insert(text, "<span id=\"speed\">");
    page.body.insert(page.body.find('<', text + std::strlen("<span id=\"speed\">")), "</span>");
    page.body += script;
    return page;
}

Reply Data(const Request& request)
{
    return {std::string(request.path.ends_with("ping") ? 1 : sampleBytes, '0'), "application/octet-stream"};
}

const Page pages[] = {
    {"/speedtest", Access::Anyone, SpeedTest},
    {"/speedtest/*", Access::Anyone, Data},
};

}  // namespace
}  // namespace Content
