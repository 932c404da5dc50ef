/*
 * Gives telemetry tests a faked collector that stores each answered post, and helpers that turn a
 * stored post back into plain records. A post is a JSON list of envelopes: OpenAll walks the list,
 * Open deciphers the `body` of one envelope, and FieldOf reads a field of the resulting record.
 * Tests steer the world through `answer`, `isLoggedIn` and `metaVersion`.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "core/account/ServerState.h"
#include "core/cipher/CryptCompress.h"
#include "core/json/JSONObject.h"
#include "engine/device/WebControl.h"
#include "support/GameWorld.h"
#include "telemetry/LogManager.h"

// A world with a collector of behaviour records, which answers as the test says, and a server that knows the player.
struct TelemetryWorld : testing::Test, ServerState {
  TelemetryWorld() {
    LogManager::CB_URL() = "http://collector/logs";
    Engine::WebControl::SetFake("http://collector/", [this](const Engine::WebCall& call) {
      // A call that is left open isn't stored, so `posts` holds answered calls only.
      if (answer) posts.push_back(call.body);
      return answer;
    });
  }

  bool LoginOver() override { return isLoggedIn; }
  std::string MetaVersion() override { return metaVersion; }

  // The record inside an envelope.
  static std::string Open(const JSONObject& envelope) {
    std::string record;
    CryptCompress::DecryptUrl(envelope.GetField("body").str(), record);
    return record;
  }
  static std::string Open(const std::string& envelope) { return Open(JSONObject(envelope)); }
  static std::vector<std::string> OpenAll(const std::string& post) {
    std::vector<std::string> records;
    const JSONObject list(post);
    for (int32_t i = 0; i < list.list_count(); ++i) records.push_back(Open(list.GetListAt(i)));
    return records;
  }
  static std::string FieldOf(const std::string& record, const char* name) {
    const JSONObject field = JSONObject(record).GetField(name);
    // The marker tells a missing field from one with an empty text.
    return field ? field.str() : "(none)";
  }

  GameWorld world;
  bool isLoggedIn = true;
  std::string metaVersion;
  std::optional<Engine::WebAnswer> answer = Engine::WebAnswer{};  // nothing: the posts stay open
  std::vector<std::string> posts;
  // As the last member it is built after the fields that the overrides read, and destroyed before
  // them.
  ScopedPort<ServerState> plug{this};
};
