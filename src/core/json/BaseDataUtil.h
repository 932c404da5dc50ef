#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"

// A record that reads itself from a document and has a text form in JSON.
class BaseData {
 public:
  virtual ~BaseData() = default;
  virtual bool TryParse(const JSONObject& json) = 0;
  virtual std::string ToString() const = 0;
};

// Lists and dictionaries from documents and back. Items are integers, floats, strings or records; keys are strings or
// integers. A value of another kind, a key that is not a number and a key that comes twice throw.
class BaseDataUtil {
 public:
  // Calls with each element of an array (without a key) or each member of an object. False for anything else.
  using Visitor = std::function<void(const std::string* key, const JSONObject& value)>;
  static bool TryParse(const JSONObject& json, const Visitor& visitor);

  template <std::derived_from<BaseData> T>
  static bool TryParse(const JSONObject& json, T& record) {
    record = T();
    return record.TryParse(json);
  }

  // A record that cannot be read is left out, and the result is false.
  template <class T>
  static bool TryParse(const JSONObject& json, std::vector<T>& items) {
    items.clear();
    return ReadAll<T>(json, [&](const std::string*, T item) { items.push_back(std::move(item)); });
  }
  template <class K, class T>
  static bool TryParse(const JSONObject& json, Engine::Dictionary<K, T>& entries) {
    entries.Clear();
    return ReadAll<T>(json, [&](const std::string* key, T item) { entries.Add(ReadKey<K>(key), std::move(item)); });
  }

  template <std::derived_from<BaseData> T>
  static JSONObject ToJson(const T& record) {
    return Write(record);
  }
  template <class T>
  static JSONObject ToJson(const std::vector<T>& items) {
    JSONObject json(JSONObject::Type::ARRAY);
    for (const T& item : items) json.Add(Write(item));
    return json;
  }
  template <class K, class T>
  static JSONObject ToJson(const Engine::Dictionary<K, T>& entries) {
    JSONObject json(JSONObject::Type::OBJECT);
    for (const auto& [key, item] : entries) {
      if constexpr (std::integral<K>) {
        json.AddField(std::to_string(key), Write(item));
      } else {
        json.AddField(key, Write(item));
      }
    }
    return json;
  }

 private:
  template <class T, class Add>
  static bool ReadAll(const JSONObject& json, const Add& add) {
    bool areRead = true;
    const bool isWalked = TryParse(json, [&](const std::string* key, const JSONObject& value) {
      T item{};
      if (Read(value, item)) {
        add(key, std::move(item));
      } else {
        areRead = false;
      }
    });
    return isWalked && areRead;
  }

  template <class T>
  static bool Read(const JSONObject& json, T& item) {
    if constexpr (std::derived_from<T, BaseData>) {
      return item.TryParse(json);
    } else if constexpr (std::same_as<T, std::string>) {
      item = json.AsString();
    } else if constexpr (std::floating_point<T>) {
      item = static_cast<T>(json.AsDouble());
    } else if constexpr (sizeof(T) == 4) {
      item = json.AsInt();
    } else {
      item = json.AsLong();
    }
    return true;
  }

  // Strings that are valid JSON are parsed.
  template <class T>
  static JSONObject Write(const T& item) {
    if constexpr (std::derived_from<T, BaseData>) {
      return item.ToString();
    } else {
      return item;
    }
  }

  template <class K>
  static K ReadKey(const std::string* key) {
    if constexpr (std::same_as<K, std::string>) {
      return TextKey(key);
    } else {
      return static_cast<K>(WholeKey(key, sizeof(K) == 4));
    }
  }
  static const std::string& TextKey(const std::string* key);
  static int64_t WholeKey(const std::string* key, bool isShort);
};
