#pragma once

#include <functional>
#include <tuple>
#include <utility>

#include "engine/device/Work.h"
#include "engine/phone/ServiceRecord.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Listeners.h"
#include "engine/values/RecordJson.h"

namespace Engine {

// The game uses third-party services: a store, an ad network, push messages. Each is a struct of operations and
// events with one instance: Store::Current().confirm("gems_100").
//
// None of them is linked into the program. Whoever stands in for one says what an operation does by assigning a
// function to it: a bridge to a phone's library, the friendly ones of a desktop (FriendlyServices.h), or a test.
//
//   Store::Current().restore = [](const Callback<void(bool)>& done) { RunOnWorker([=] { done(true); }); };
//
// Answers and events may come at once, later, on any thread, twice or never. The game hears them on the main thread: at
// once when they come there, else in the next frame. Listeners destroyed by then are skipped.
template <class Service>
class OutsideService {
 public:
  static Service& Current() {
    struct Single {
      Service service;
    };
    return FreshState<Single>().service;
  }
};

// What comes from outside is not trusted: a string that is too long, invalid UTF-8 or contains a NUL arrives as an
// empty one, which every reader takes for "none". Records must not have optional fields, whose inside can't be seen.
void CheckOutside(const Type& type, void* place);
template <class T>
void CheckOutside(T& value) {
  if constexpr (!kIsOptional<T>) {
    CheckOutside(TypeOf<T>(), &value);
  } else if (value) {
    CheckOutside(*value);
  }
}

// Hands something from outside to a function of the game.
template <class Function, class... Parts>
void BringIn(Function function, std::tuple<Parts...> parts) {
  std::apply([](auto&... part) { (CheckOutside(part), ...); }, parts);
  auto call = [function = std::move(function), parts = std::move(parts)] { std::apply(function, parts); };
  if (IsMainThread()) {
    call();
  } else {
    Post(std::move(call));
  }
}

// Raised by the service, heard by the game.
template <class... Args>
class ServiceEvent : public Listeners<Args...> {
 public:
  void operator()(Args... args) const {
    BringIn([this](const Args&... checked) { Listeners<Args...>::operator()(checked...); },
            std::tuple<Args...>(std::move(args)...));
  }
};

template <class Signature>
class ServiceOperation;

// Called by the game. Without a function it does nothing, and a query returns its type's default.
template <class Result, class... Args>
class ServiceOperation<Result(Args...)> {
 public:
  using Function = std::function<Result(Args...)>;

  explicit ServiceOperation(const char* name) : m_name(name) {}
  ServiceOperation& operator=(Function function) {
    m_function = std::move(function);
    return *this;
  }

  Result operator()(Args... args) const {
    // Queries change nothing, so they are not recorded.
    constexpr bool isQuestion = !std::is_void_v<Result>;
    if (!isQuestion && ServiceRecord::IsWanted()) ServiceRecord::Note(m_name, {TextOf(args)...});
    if (!m_function) return Result();
    const Function function = m_function;  // a copy, because the function may replace itself
    if constexpr (isQuestion) {
      Result result = function(args...);
      CheckOutside(result);
      return result;
    } else {
      function(Guarded(args)...);
    }
  }

 private:
  template <class T>
  static const T& Guarded(const T& argument) {
    return argument;
  }
  template <class... Parts>
  static Callback<void(Parts...)> Guarded(const Callback<void(Parts...)>& answer) {
    if (answer.IsEmpty()) return {};
    return [answer](Parts... parts) { BringIn(answer, std::tuple<std::decay_t<Parts>...>(std::move(parts)...)); };
  }

  template <class T>
  static std::string TextOf(const T& argument) {
    constexpr Type::Kind kind = Conversion<T>::kind;
    if constexpr (kind == Type::Kind::Function) {
      return {};
    } else if constexpr (kind == Type::Kind::Record || kind == Type::Kind::List || kind == Type::Kind::Dictionary ||
                         kind == Type::Kind::Table) {
      return ToJson(argument);
    } else {
      return Conversion<T>::To(argument).Text();
    }
  }

  const char* m_name;
  Function m_function;
};

}  // namespace Engine
