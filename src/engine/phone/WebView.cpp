/*
 * Keeps the address and place of a web page and turns what the browser reports into events. Load
 * and Reload only set state; FollowLink either loads a link or sends it to the game, and
 * FinishPage ends the loading that Reload began.
 */
#include "engine/phone/WebView.h"

#include <algorithm>

#include "engine/device/Screen.h"
#include "engine/phone/Service.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"

namespace Engine {

void WebView::SetFrame(const Rectangle& frame) {
  // Frame prefers a followed node, so it must be let go for the new frame to count.
  m_followed = nullptr;
  m_frame = frame;
}

// Screen points count y from the bottom, so the upper corner is taken from the height: on a screen
// 1000 high, corners at y 200 and 500 give a top of 500 and a height of 300. Without a camera the
// world corners are taken as pixels.
Rectangle WebView::Frame() const {
  const NodeRectangle* rectangle = m_followed ? m_followed->Rect() : nullptr;
  if (!rectangle) return m_frame;
  const Camera* camera = Camera::ForLayer(m_followed->Layer());
  const auto pixelOf = [&](Vector3 point) { return camera ? camera->WorldToScreen(point) : point; };
  const auto corners = rectangle->WorldCorners();
  const Vector3 low = pixelOf(corners[0]), high = pixelOf(corners[2]);
  return {low.x, static_cast<float>(Screen::current.height) - high.y, high.x - low.x, high.y - low.y};
}

void WebView::Load(const std::string& address) {
  m_address = address;
  Reload();
}

void WebView::Reload() {
  m_isLoading = !m_address.empty();
}

void WebView::Close() {
  if (shouldClose.IsEmpty() || shouldClose()) Destroy(this);
}

void WebView::FollowLink(const std::string& address) {
  std::string link = address;
  CheckOutside(link);
  const size_t colon = link.find("://");
  // A link without "://", such as "about:blank", is neither loaded nor reported.
  if (colon == link.npos) return;
  if (std::ranges::find(m_schemes, link.substr(0, colon)) == m_schemes.end()) return Load(link);

  const std::string_view rest = std::string_view(link).substr(colon + 3);
  // Without a question mark this is the whole length. The clamp in the loop then keeps substr from
  // starting past the end, which would throw.
  const size_t question = std::min(rest.find('?'), rest.size());
  Arguments arguments;
  for (const std::string_view argument : Split(rest.substr(std::min(question + 1, rest.size())), "&")) {
    const size_t equals = std::min(argument.find('='), argument.size());
    // "=5" and empty pieces are skipped, while "key" alone is kept with an empty value.
    if (equals == 0) continue;
    arguments.Set(std::string(argument.substr(0, equals)),
                  std::string(argument.substr(std::min(equals + 1, argument.size()))));
  }
  messageReceived(std::string(Trim(rest.substr(0, question), "/")), arguments);
}

void WebView::FinishPage(int32_t status) {
  // Cleared before the event, so that a listener which loads another page leaves that one marked
  // as loading.
  m_isLoading = false;
  pageFinished(status, m_address);
}

}  // namespace Engine
