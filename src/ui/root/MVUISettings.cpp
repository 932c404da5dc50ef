/*
 * Defines the font endings and the atlas table, which are filled at startup, so other static
 * initialisers can't count on them.
 */
#include "ui/root/MVUISettings.h"

const std::vector<std::string> MVUISettings::FontSuffixList = {".ttf", ".otf"};

// The order of the rows matters: Loading stands before Icon and wins a sprite name that both have.
const Engine::Dictionary<std::string, std::string> MVUISettings::AtlasNameAndDir = {
    {"AllianceFlag_ref", "Assets/AssetRes/atlas_ugui/Atlas_AllianceFlag"},
    {"HeroHexagon_ref", "Assets/AssetRes/atlas_ugui/Atlas_HeroHexagon"},
    {"Loading", "Assets/AssetRes/atlas_ugui/Atlas_Loading"},
    {"RW_ref", "Assets/AssetRes/atlas_ugui/Atlas_RW"},
    {"RWBasic_ref", "Assets/AssetRes/atlas_ugui/Atlas_RWBasic"},
    {"RWMain_ref", "Assets/AssetRes/atlas_ugui/Atlas_RWMain"},
    {"Icon", "Assets/AssetRes/atlas_ugui/Icon"},
    {"RWAva_ref", "Assets/AssetRes/atlas_ugui/Atlas_RWAva"},
};
