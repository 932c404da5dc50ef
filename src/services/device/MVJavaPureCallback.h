#pragma once

#include "engine/phone/JavaObject.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

// A callback without arguments for Java code. It runs on the thread that Java calls it from.
class MVJavaPureCallback {
 public:
  explicit MVJavaPureCallback(Engine::Callback<void()> callback) : _onCallback(std::move(callback)) {}

  void OnCallback() const { _onCallback(); }

  // What is passed to Java.
  Engine::JavaObject Proxy() const {
    const auto call = [self = *this](const Engine::JavaObject::Arguments&) {
      self.OnCallback();
      return Engine::Value();
    };
    return {"com.mavo.application.MVJavaPureCallback", {{"OnCallback", call}}};
  }

  static void Describe(Engine::TypeInfo<MVJavaPureCallback>& type);

 private:
  Engine::Callback<void()> _onCallback;
};
