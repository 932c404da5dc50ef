#pragma once

#include <memory>

#include "engine/scene/Routine.h"

class NetReq;

// Sends a request that belongs to the routine that waits for it:
//
//   co_await Ask(request);
//   if (request->m_err_code == 0) ShowMails();
//
// When that routine is stopped, the request is withdrawn without a call to its callbacks.
Engine::Routine Ask(std::shared_ptr<NetReq> request);
