#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// One video advertisement of an ad network, from its load to the end of its show. Always held by a shared_ptr.
class IVideoAdvertisement : public std::enable_shared_from_this<IVideoAdvertisement> {
 public:
  enum class Event : int32_t {
    LoadSucceeded,
    PerformCompleted,
    ServerVerifySucceeded,
    LoadFailed,
    PerformFailed,
    Clicked,
    ServerVerifyFailed,
    Invalid
  };
  static constexpr size_t kEventCount = 8;
  // Runs on the main thread. Only the three failures have a message.
  using Handler = Engine::Callback<void(std::shared_ptr<IVideoAdvertisement>, std::string message)>;

  virtual ~IVideoAdvertisement() = default;

  virtual void Load() = 0;  // may end inside the call
  // Shows it. Its listeners hear how that ended.
  virtual void Show() = 0;
  // It can be shown.
  virtual bool IsLoaded() = 0;
  // Show was called. Always true for an InvalidAdvertisement.
  virtual bool IsPerformed() const = 0;
  // ForceDestroy was called.
  virtual bool IsDestroyed() const = 0;
  virtual bool IsSingleton() const = 0;  // one ad of the network serves every request for its placement
  // A number of the caller's own.
  virtual void SetIntTag(int32_t tag) = 0;
  // What SetIntTag has set.
  virtual int32_t GetIntTag() const = 0;
  // The network that it comes from; "Invalid Advertisement" when there is none.
  virtual std::string GetName() const = 0;
  // The ad network itself tells the game's server that it was seen.
  virtual bool HaveServerCallback() const = 0;
  // The game's server has to confirm that it was seen.
  virtual bool IsServerVerificationEnable() const = 0;
  virtual void SetListener(Event event, Handler handler) = 0;
  virtual int64_t GetInvalidTime() const = 0;  // Unix milliseconds at which it expires; -1 is never
  virtual void ForceDestroy() = 0;             // what happens from now on calls no handler

  static void Describe(Engine::TypeInfo<IVideoAdvertisement>& type);
};

// Keeps the handlers, and brings the events of an ad network to them from any thread.
class BaseVideoAdvertisement : public IVideoAdvertisement {
 public:
  static constexpr int64_t VALID_TIME_INFINITE = -1;

  bool IsDestroyed() const override { return mIsDestroyed; }
  void SetIntTag(int32_t tag) override { mIntTag = tag; }
  int32_t GetIntTag() const override { return mIntTag; }
  bool HaveServerCallback() const override { return false; }
  bool IsServerVerificationEnable() const override { return false; }
  void SetListener(Event event, Handler handler) override {
    m_listeners.at(static_cast<size_t>(event)) = std::move(handler);
  }
  void ForceDestroy() override;

  static void Describe(Engine::TypeInfo<BaseVideoAdvertisement>& type);

 protected:
  using Message = std::optional<std::string>;

  virtual void OnForceDestroy() = 0;

  void CallOnLoadSuccessfullyListener() { Call(Event::LoadSucceeded); }
  void CallOnAdvertisementPerformCompletedListener() { Call(Event::PerformCompleted); }
  void CallOnServerVerifySuccessfullyListener() { Call(Event::ServerVerifySucceeded); }
  void CallOnAdvertisementClickListener() { Call(Event::Clicked); }
  void CallOnAdvertisementInvalidListener() { Call(Event::Invalid); }
  void CallOnLoadFailedListener(const Message& message) { CallFailure(Event::LoadFailed, message, "load"); }
  void CallOnAdvertisementPerformFailedListener(const Message& message) {
    CallFailure(Event::PerformFailed, message, "perform");
  }
  void CallOnServerVerifyFailedListener(const Message& message) {
    CallFailure(Event::ServerVerifyFailed, message, "verify");
  }

 private:
  void Call(Event event, const std::string& message = "");
  void CallFailure(Event event, const Message& message, const char* step);

  int32_t mIntTag = 0;
  std::atomic<bool> mIsDestroyed = false;
  std::array<Handler, kEventCount> m_listeners;
};

// What a generator without an ad network makes: it always fails.
class InvalidAdvertisement : public BaseVideoAdvertisement {
 public:
  void Load() override { CallOnLoadFailedListener("invalid advertisement"); }
  void Show() override { CallOnAdvertisementPerformFailedListener("invalid advertisement"); }
  bool IsLoaded() override { return false; }
  bool IsPerformed() const override { return true; }
  bool IsSingleton() const override { return false; }
  std::string GetName() const override { return "Invalid Advertisement"; }
  int64_t GetInvalidTime() const override { return VALID_TIME_INFINITE; }

  static void Describe(Engine::TypeInfo<InvalidAdvertisement>& type);

 protected:
  void OnForceDestroy() override {}
};
