#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/DateTime.h"
#include "engine/values/TypeInfoFwd.h"

// What FacebookSDKManager hands out. Scripts find these classes below its name.
namespace Social {

using Text = std::optional<std::string>;  // nothing where the network told none

// How an operation ended.
struct ResultState {
  // How it ended: well, without an answer, with an error, by the player, or with an empty answer.
  static constexpr int32_t STATE_NORMAL = 0, STATE_RESULT_IS_NULL = 1, STATE_ERROR = 2, STATE_CANCELLED = 3,
                           STATE_EMPTY_RESPONSE = 4;

  int32_t State = STATE_NORMAL;
  std::string Message{};  // the network's error

  bool IsNormal() const { return State == STATE_NORMAL; }
  std::string ToString() const;

  static void Describe(Engine::TypeInfo<ResultState>& type);
};

// Which parts of the profile to ask for.
class Fields {
 public:
  static constexpr const char *ID = "id", *FIRST_NAME = "first_name", *LAST_NAME = "last_name",
                              *MIDDLE_NAME = "middle_name", *NAME = "name", *NAME_FORMAT = "name_format",
                              *SHORT_NAME = "short_name", *EMAIL = "email", *PICTURE = "picture",
                              *FRIENDS = "friends{id,name,first_name,picture}",
                              *APP_REQUESTS = "apprequests.limit(100)";

  explicit Fields(std::vector<std::string> fields = {});  // none stands for all

  // Whether that part is asked for.
  bool Contains(std::string_view field) const;
  std::string ToString() const;  // "fields=id,name"

  static void Describe(Engine::TypeInfo<Fields>& type);

 private:
  std::vector<std::string> mFieldList;
};

// A friend of the player in the social network.
struct Friend {
  std::string Id, Name;
  Text FirstName{}, PictureUrl{};

  bool operator==(const Friend& other) const { return Id == other.Id; }
  std::string ToString() const;

  static void Describe(Engine::TypeInfo<Friend>& type);
};

// An app request that the player has received.
struct InviteRequest {
  Text Id, Message, CreatedTime, FromId, FromName, ToId, ToName, Data;

  // The offset behind "+" is dropped, not applied. Throws FormatError.
  Engine::DateTime CreatedDateTime() const;
  std::string ToString() const;

  static void Describe(Engine::TypeInfo<InviteRequest>& type);
};

// An app request that he has sent.
struct InviteResult {
  std::string RequestId;
  std::vector<std::string> ToIdList{};

  std::string ToString() const;

  static void Describe(Engine::TypeInfo<InviteResult>& type);
};

}  // namespace Social
