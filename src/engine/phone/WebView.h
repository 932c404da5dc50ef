#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {

// A web page over a part of the screen. It keeps what is to be shown and where; the phone's own browser shows it, and
// the events tell what happens on the page. Without a browser nothing is ever loaded.
class WebView final : public Component {
 public:
  static void Describe(TypeInfo<WebView>& type);

  // It lies where that node's rectangle is, or in a frame of pixels that counts from the top of the screen.
  void Follow(Node* rectangle) { m_followed = rectangle; }
  Node* Followed() const { return m_followed; }
  // The page's place in pixels, counted from the upper left corner of the screen.
  void SetFrame(const Rectangle& frame);
  Rectangle Frame() const;

  bool hasSpinner = true;  // while a page loads
  // The colour behind the page.
  Colour background = {1, 1, 1, 1};

  // Opens the page at that URL.
  void Load(const std::string& address);
  // Opens the present page anew.
  void Reload();
  // The URL of the page.
  const std::string& Address() const { return m_address; }
  bool IsLoading() const { return m_isLoading; }
  // Links with this scheme aren't loaded; they are messages to the game.
  void AddScheme(const std::string& scheme) { m_schemes.push_back(scheme); }
  // Destroys the component, unless the close callback vetoes it.
  void Close();

  // help://jump?key=a%20b is "jump" with "a%20b" for "key": arguments are not URL-decoded.
  using Arguments = Dictionary<std::string, std::string>;
  Listeners<std::string, Arguments> messageReceived;
  Listeners<int32_t, std::string> pageFinished;  // with the server's status and the URL
  // Asked before the page closes; false keeps it open.
  Callback<bool()> shouldClose;

  // Called by the browser.
  void FollowLink(const std::string& address);
  void FinishPage(int32_t status);

 private:
  Ref<Node> m_followed;
  Rectangle m_frame;
  std::string m_address;
  std::vector<std::string> m_schemes;
  bool m_isLoading = false;
};

}  // namespace Engine
