#pragma once

#include <string_view>

namespace Engine {
class Animator;
class Node;
}  // namespace Engine

// What moves by itself at and below a node: animators, particles and timelines, on hidden nodes, too. A missing node
// has none.

// Each animator at and below the node begins its present state again. Particles and timelines go on.
void ReStartAnimtor(Engine::Node* root);
// Seconds until the animators and particles at and below the node have played once, at normal speed. Particles that
// loop don't count.
float GetAnimtorLength(Engine::Node* root);
double GetTimelineDuration(Engine::Node* root);  // of the first visible timeline
// For weak devices: switches the animators at and below the node off and removes its particles. Timelines go on.
void SetLowProfile(Engine::Node* root);

// Fits particles, which are made for the world, into the older windows: they get the size that the screen gives to the
// rest and lie over other effects, but behind windows of the same sorting order. Each call scales them again.
void AdaptParticles(Engine::Node* root);

// Seconds that the clip takes in a state; "" stands for the state of the clip's own name. 0 for an unknown clip.
float GetAnimationClipLength(Engine::Animator* animator, std::string_view clip, std::string_view state);
// How fast a state plays: its own speed in the controller, times the parameter "run_speed" for the state "run" if there
// is one. Below 0 it plays backwards. 1 for an unknown state.
float GetAnimatorStateSpeed(Engine::Animator* animator, std::string_view state);

// Switches the node's own animator on or off. A missing node logs an error.
void SetAnimatorStatus(Engine::Node* node, bool enabled);
// Fires the trigger of that name and plays the state of that name, unless it is the present one. False when the node
// has no animator.
bool PlayAnimatorClip(Engine::Node* node, std::string_view name);
void PlayAnimatorClip(Engine::Node* node, std::string_view name, float normalizedTime);
