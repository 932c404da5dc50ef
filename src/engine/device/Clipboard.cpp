/*
 * Reads and writes text through the functions given to Connect, or in Application::current where
 * one is empty. Each direction is checked by itself at each call, so with only a reader connected,
 * SetText still writes to the record.
 */
#include "engine/device/Clipboard.h"

#include <utility>

#include "engine/device/Application.h"
#include "engine/scene/FreshState.h"

namespace Engine {
namespace {

struct ClipboardState {
  Clipboard::Reader read;
  Clipboard::Writer write;
};
ClipboardState& System() {
  return FreshState<ClipboardState>();
}

}  // namespace

std::string Clipboard::Text() {
  return System().read ? System().read() : Application::current.clipboard;
}

void Clipboard::SetText(const std::string& text) {
  if (System().write) return System().write(text);
  Application::current.clipboard = text;
}

void Clipboard::Connect(Reader reader, Writer writer) {
  System() = {std::move(reader), std::move(writer)};
}

}  // namespace Engine
