/*
 * Declares the call that registers shield buffs; BuffRegistry needs no include here.
 */
#pragma once

class BuffRegistry;

void AddShieldKinds(BuffRegistry& kinds);
