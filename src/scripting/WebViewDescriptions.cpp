#include "core/device/DeviceTexts.h"
#include "engine/device/Screen.h"
#include "engine/phone/WebView.h"
#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "scripting/MVUtil.h"

using Engine::Node;
using Engine::WebView;

namespace {

using Message = Engine::Callback<void(std::string, std::string)>;  // what the page asks for, with its argument
using Finished = Engine::Callback<void(bool, std::string)>;        // whether the page loaded, and its URL
using Closed = Engine::Callback<void()>;                           // never called: pages always may close

const Node& Given(const Node* node) {
  if (!node) throw Engine::NullReference("There is no node for the web page.");
  return *node;
}

// URL arguments keep their plus signs; in names a plus sign stands for a space.
std::string ArgumentOf(const std::string& path, const WebView::Arguments& arguments) {
  const std::string* key = arguments.Find("key");
  if (key && path == "jump") return UnescapeUrl(Engine::Replace(*key, "+", " "));
  if (key && path == "open_url") return UnescapeUrl(*key);
  return {};
}

// A page that is there keeps the callbacks that it has.
WebView* TryGetWebView(Node* node, const Message& message, const Finished& finished, const Closed&) {
  if (auto* present = Given(node).Get<WebView>()) return present;
  auto* view = node->Add<WebView>();
  view->messageReceived.Add([message](const std::string& path, const WebView::Arguments& arguments) {
    message(path, ArgumentOf(path, arguments));
  });
  view->pageFinished.Add([finished](int32_t status, const std::string& address) { finished(status == 200, address); });
  view->AddScheme("help");
  return view;
}

WebView* Show(WebView* view, const std::string& address) {
  view->hasSpinner = false;
  view->Load(address);
  view->background = {1, 1, 1, 0};
  return view;
}

WebView* GetWebViewOver(Node* node, Node* rectangle, const std::string& address, const Message& message,
                        const Finished& finished, const Closed& closed) {
  WebView* view = TryGetWebView(node, message, finished, closed);
  view->Follow(rectangle);
  return Show(view, address);
}

// In pixels from the bottom.
int32_t ScreenHeightOf(const Node* node) {
  const Engine::Camera* camera = Engine::Camera::ForLayer(Given(node).Layer());
  return Engine::ToInteger(camera ? camera->WorldToScreen(node->Position()).y : node->Position().y);
}

// As wide as the screen.
WebView* GetWebViewBetween(Node* node, Node* top, Node* bottom, const std::string& address, const Message& message,
                           const Finished& finished, const Closed& closed) {
  const int32_t upper = ScreenHeightOf(top), lower = ScreenHeightOf(bottom);
  WebView* view = TryGetWebView(node, message, finished, closed);
  const Engine::Screen& screen = Engine::Screen::current;
  view->SetFrame({0, static_cast<float>(screen.height - upper), static_cast<float>(screen.width),
                  static_cast<float>(upper - lower)});
  return Show(view, address);
}

}  // namespace

void MVUtil::DescribeWebViews(Engine::TypeInfo<MVUtil>& type) {
  // The web page on the node, which is made when it is missing. The functions hear of links that the page sends to the
  // game (path, argument) and of its loading (success, address); the third one is never called. A page that is there
  // already keeps the functions that it has. The desktop has no browser: it shows no page and calls no function.
  type.Method<&TryGetWebView>("TryGetWebView")
      // Shows a web page over `rectangle`, on the node. The functions are those of TryGetWebView.
      .Method<&GetWebViewOver>("GetWebView")
      // Shows a web page as wide as the screen, between two marker nodes. The functions are those of TryGetWebView.
      .Method<&GetWebViewBetween>("GetWebView");
}
