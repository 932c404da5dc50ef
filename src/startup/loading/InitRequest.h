#pragma once

#include <cstdint>
#include <memory>
#include <string>

class NetReq;

// The first request of a run, and the server that gets it.
namespace Startup {

struct EndPoint {
  std::string host;
  int32_t port = 0;
};

// The command line's address, the tester's gateway, the fastest server of the last run, or the back end's default one.
// That one is also the next choice when the fastest server gives no answer, since it may have moved since the last run.
EndPoint ChooseEndPoint();
void NoteAnswer();  // the chosen server is there

std::shared_ptr<NetReq> MakeInitRequest();  // it carries the account's secrets: never log its parameters

}  // namespace Startup
