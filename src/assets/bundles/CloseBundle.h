#pragma once

#include <memory>

namespace Engine {
class Asset;
class Bundle;
class LoadRequest;
}  // namespace Engine

namespace Assets {

enum class BundleAssets : bool { Keep, Unload };

// The one way in which the loaders close a bundle: listeners of AssetBundle_Unload hear of it first. Null is harmless.
void CloseBundle(Engine::Bundle* bundle, BundleAssets assets);
// For a bundle load whose owner has gone: closes what it brings.
void CloseWhenLoaded(std::shared_ptr<Engine::LoadRequest> request);

// The bundle that a finished load has brought; null also for no request.
Engine::Bundle* BundleOf(const Engine::LoadRequest* request);
// The asset that is named like its bundle behind the last "%", as the older loaders expect it. Throws FormatError.
Engine::Asset* LoadMainAsset(Engine::Bundle& bundle);

}  // namespace Assets
