-- The sample's texts. The fight game and the card battle ask for them by document, id and field.
DataDocm = {}

local documents = {
  doc_fightgame = {
    [1] = { name = "Ogre" },
    [2] = { name = "Medic" },
    [3] = { name = "Stay close! The ogre comes through that gate." },
    [4] = { name = "Something stirs in the arena." },
    [1000] = { name = "Enemies ahead" },
    [1001] = { name = "Tap to fight" },
    [1006] = { name = "A new hero joins you" },
    [1007] = { name = "Tap the screen to continue" },
  },
  doc_guider = {
    [1] = { content = "A fine farm! It will feed the whole village." },
    [2] = { content = "Two buildings are a start. Come back and build more." },
  },
  doc_label = {
    [700019] = { [""] = "Skip" },
  },
  doc_battle = {
    [2] = { name = "Dodged" },
    [4] = { name = "Kill +STRING0" },
    [5] = { name = "Attack up" },
    [6] = { name = "Attack down" },
    [7] = { name = "Defence up" },
    [8] = { name = "Defence down" },
    [9] = { name = "Haste" },
    [10] = { name = "Slowed" },
    [11] = { name = "Energy up" },
    [12] = { name = "Energy down" },
    [13] = { name = "Resisted" },
    [14] = { name = "Immune" },
  },
}

function DataDocm.GetFieldCustom(document, id, field)
  local entry = (documents[document] or {})[id]
  return entry and entry[field]
end

return DataDocm
