#pragma once

#include <string>

#include "data/client_netio_cobra_protocol.pb.h"
#include "engine/values/TypeInfoFwd.h"
#include "net/protocol/client_netio_protocol.pb.h"

// Serialises a message. Unset required fields are set to 0 first, because servers refuse messages without them. In
// messages of the older kind, optional fields with default values are left out.
std::string WriteMessage(google::protobuf::Message& message);

// Scripts read and write the fields by their names. `ShouldSerialize` or `Reset` followed by such a name tells whether
// an optional field is set, or clears it.
namespace client_netio_protocol {
void Describe(Engine::TypeInfo<TableInfo>& type);
void Describe(Engine::TypeInfo<RequestData>& type);
void Describe(Engine::TypeInfo<ClientRequest>& type);
void Describe(Engine::TypeInfo<TableDomData>& type);
void Describe(Engine::TypeInfo<RspModuleInfo>& type);
void Describe(Engine::TypeInfo<ClientResponse>& type);
void Describe(Engine::EnumDescription<PackageType>& type);
}  // namespace client_netio_protocol
namespace client_netio_cobra_protocol {
void Describe(Engine::TypeInfo<TableDomData>& type);
void Describe(Engine::TypeInfo<ClientResponse>& type);
void Describe(Engine::TypeInfo<ClientRequest>& type);
}  // namespace client_netio_cobra_protocol
