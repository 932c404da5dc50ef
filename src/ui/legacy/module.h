/*
 * Declares DescribeLegacyUi and the functions of the folders it calls, which all fill the same
 * registry.
 */
#pragma once

namespace Engine {
// Used only by reference here, so this declaration is enough.
class ClassRegistry;
}

void DescribeLegacyUi(Engine::ClassRegistry& registry);

// Its folders.
void DescribeLegacyScroll(Engine::ClassRegistry& registry);
void DescribeLegacyList(Engine::ClassRegistry& registry);
void DescribeLegacyWidgets(Engine::ClassRegistry& registry);
void DescribeLegacyMotion(Engine::ClassRegistry& registry);
void DescribeLegacyXml(Engine::ClassRegistry& registry);
void DescribeLegacyHandles(Engine::ClassRegistry& registry);
void DescribeLegacyBars(Engine::ClassRegistry& registry);
void DescribeLegacyText(Engine::ClassRegistry& registry);
