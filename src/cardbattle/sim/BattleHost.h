#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/values/PluggedIn.h"

// What battles need from the program around them, apart from tables and the view.
class BattleHost : public Engine::PluggedIn<BattleHost> {
 public:
  using TextReceiver = std::function<void(std::optional<std::string>)>;

  virtual ~BattleHost() = default;

  // A configuration text, "skill_show" for one: the newest that the device has. Nothing when there is none.
  virtual std::optional<std::string> ReadText(std::string_view /*name*/) { return std::nullopt; }
  // The same some time later, on the main thread.
  virtual void ReadTextLater(std::string_view name, TextReceiver receive) { receive(ReadText(name)); }
  // Whether a file of a content package can be used now. One that is missing is fetched for the next time.
  virtual bool IsAssetDownloaded(std::string_view /*package*/, std::string_view /*asset*/) { return false; }
  // To the scripts' handlers of "plugin:action".
  virtual void BroadcastToLua(std::string_view /*message*/, std::string_view /*payload*/) {}
  // Notes for developers, in the folder "/battle_result" of the writable data.
  virtual void WriteResultFile(std::string_view /*name*/, std::string_view /*text*/, bool /*append*/) {}
  virtual std::string LocalTime() { return "00000000000000"; }  // "yyyyMMddHHmmss"
};
