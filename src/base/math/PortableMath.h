#pragma once

// The root and the trigonometric functions for simulations, with the same last bit on every device. A maths library
// promises that for none of them but the root, so these use only + - * / and the root, which IEEE 754 fixes.
//
// Angles are radians. No argument gives NaN: it is clamped to the domain, and NaN counts as 0.
namespace MavoGame::Portable {

double Root(double x);
inline float Root(float x) {
  return static_cast<float>(Root(double{x}));
}
double Sine(double angle);
double Cosine(double angle);
double ArcSine(double x);
double ArcCosine(double x);
double ArcTangent(double y, double x);  // from -π to π; 0 for the zero vector

}  // namespace MavoGame::Portable
