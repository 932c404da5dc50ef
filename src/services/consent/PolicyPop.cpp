// The privacy notice of Android phones, which the app's Java side shows.

#include "data/tables/DataOp.h"
#include "engine/device/Log.h"
#include "engine/device/Work.h"
#include "services/Once.h"
#include "services/ads/MaxSDKUtil.h"
#include "services/consent/CmpUtil.h"
#include "services/device/MVJavaPureCallback.h"

namespace {

struct PolicyContent {
  std::string text;  // with the label of each "{label@url}" in its place
  std::vector<std::string> labels, urls;
};

// Goes through the markup from brace to brace. "See {terms@u1}." gives the text "See terms.", the
// label "terms" and the url "u1".
PolicyContent TakeLinksOut(std::string_view rest) {
  PolicyContent content;
  while (true) {
    // Without a "{" the search for "}" starts at npos and finds nothing, so one test ends the loop
    // for both.
    const size_t open = rest.find('{'), close = rest.find('}', open);
    if (close == rest.npos) break;
    const std::string_view mark = rest.substr(open + 1, close - open - 1);
    // The last "@" divides, so a label may contain one itself. A mark without "@" stays in the
    // text with its braces.
    const size_t at = mark.rfind('@');
    if (at == mark.npos) {
      content.text += rest.substr(0, close + 1);
    } else {
      content.text.append(rest.substr(0, open)).append(content.labels.emplace_back(mark.substr(0, at)));
      content.urls.emplace_back(mark.substr(at + 1));
    }
    rest.remove_prefix(close + 1);
  }
  content.text += rest;
  // ShowPolicyPop reads the indexes 0 and 1 unchecked, so both lists get exactly two elements.
  // Further links are dropped here, though their labels stay in the text.
  content.labels.resize(2, "xxxxxx");  // which the Java side finds nowhere in the text
  content.urls.resize(2);
  return content;
}

}  // namespace

bool CmpUtil::ShowPolicyPop(Engine::Callback<void()> callback) {
  const std::string title = DataOp::GetUserPrivacyValueByKey("ui2_title");
  const std::string markup = DataOp::GetUserPrivacyValueByKey("ui2_content");
  const std::string button = DataOp::GetUserPrivacyValueByKey("ui2_button");
  if (title.empty() || markup.empty() || button.empty()) {
    PrivacyTrackLog("Error: Empty content from op_client_doc_privacy_policy");
    // Runs before this method returns, so the caller must be ready for it by then.
    callback();
    return false;
  }

  const PolicyContent content = TakeLinksOut(markup);
  const Engine::Callback<void()> finish = Services::Once<>(std::move(callback));
  // The closing may be reported on another thread, so `finish` is posted to the main one if
  // needed. It is shared with the catch below, and Once keeps a second call from getting through.
  const MVJavaPureCallback closed([finish] { Engine::IsMainThread() ? finish() : Engine::Post(finish); });
  try {
    const Engine::JavaObject pop = Engine::JavaObject::Class("com.mavo.application.MVCmpUtil");
    pop.Call("SetUrl", {content.urls[0], content.urls[1]});
    pop.Call("SetSDKKey", {MaxSDKUtil::MaxSdkKey()});
    pop.Call("SetContent", {title, content.text, button, content.labels[0], content.labels[1]});
    pop.Call("ShowPolicyPop", {Engine::JavaObject::Activity(), closed.Proxy()});
    return true;
  } catch (const std::exception& error) {
    // The loading waits for the callback.
    Engine::Log::Exception(error);
    finish();
    return false;
  }
}
