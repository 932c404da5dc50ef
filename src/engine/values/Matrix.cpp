
#include "engine/values/Vectors.h"

namespace Engine {

Matrix4 Matrix4::Identity() {
  Matrix4 matrix;
  for (int i = 0; i < 4; ++i) matrix.m[i][i] = 1;
  return matrix;
}

Matrix4 Matrix4::Transform(Vector3 position, const Quaternion& rotation, Vector3 scale) {
  // Most nodes aren't rotated, and each one that moves comes here.
  if (rotation.x == 0 && rotation.y == 0 && rotation.z == 0) {
    return {{{{scale.x, 0, 0, position.x}, {0, scale.y, 0, position.y}, {0, 0, scale.z, position.z}, {0, 0, 0, 1}}}};
  }
  const Vector3 x = rotation * Vector3(scale.x, 0, 0);
  const Vector3 y = rotation * Vector3(0, scale.y, 0);
  const Vector3 z = rotation * Vector3(0, 0, scale.z);
  return {{{{x.x, y.x, z.x, position.x}, {x.y, y.y, z.y, position.y}, {x.z, y.z, z.z, position.z}, {0, 0, 0, 1}}}};
}

Matrix4 Matrix4::operator*(const Matrix4& other) const {
  Matrix4 product;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) {
      float sum = 0;
      for (int i = 0; i < 4; ++i) sum += m[row][i] * other.m[i][column];
      product.m[row][column] = sum;
    }
  }
  return product;
}

Vector4 Matrix4::operator*(const Vector4& column) const {
  const auto part = [&](int row) {
    return m[row][0] * column.x + m[row][1] * column.y + m[row][2] * column.z + m[row][3] * column.w;
  };
  return {part(0), part(1), part(2), part(3)};
}

Vector3 Matrix4::Point(Vector3 point) const {
  const Vector4 moved = *this * Vector4{point.x, point.y, point.z, 1};
  const Vector3 place(moved.x, moved.y, moved.z);
  // A point in the eye's plane (w = 0) has no projection, so the division is skipped.
  return moved.w == 1 || moved.w == 0 ? place : place / moved.w;
}

Vector3 Matrix4::Direction(Vector3 direction) const {
  const Vector4 turned = *this * Vector4{direction.x, direction.y, direction.z, 0};
  return {turned.x, turned.y, turned.z};
}

Matrix4 Matrix4::Transposed() const {
  Matrix4 turned;
  for (int row = 0; row < 4; ++row) {
    for (int column = 0; column < 4; ++column) turned.m[column][row] = m[row][column];
  }
  return turned;
}

namespace {

// Computes the pseudo-inverse column by column. An independent column is inverted along its new direction; a dependent
// one (an axis of scale 0) is expressed by the earlier ones. So a singular matrix gets the nearest thing to an inverse,
// and any other its true inverse.
template <int Size>
void InvertColumns(const Matrix4& matrix, double (&inverse)[Size][Size]) {
  constexpr double kNothingNew = 1e-12;  // squared, relative to the column's own length
  for (int k = 0; k < Size; ++k) {
    double known[Size] = {}, rest[Size] = {}, row[Size] = {};
    double length = 0, restLength = 0, knownLength = 1;
    for (int i = 0; i < k; ++i) {
      for (int j = 0; j < Size; ++j) known[i] += inverse[i][j] * matrix.m[j][k];
      knownLength += known[i] * known[i];
    }
    for (int j = 0; j < Size; ++j) {
      rest[j] = matrix.m[j][k];
      length += rest[j] * rest[j];
      for (int i = 0; i < k; ++i) rest[j] -= matrix.m[j][i] * known[i];
      restLength += rest[j] * rest[j];
    }
    const bool isNew = restLength > kNothingNew * length;
    for (int j = 0; j < Size; ++j) {
      if (isNew) row[j] = rest[j] / restLength;
      for (int i = 0; i < k && !isNew; ++i) row[j] += known[i] * inverse[i][j] / knownLength;
    }
    for (int j = 0; j < Size; ++j) {
      for (int i = 0; i < k; ++i) inverse[i][j] -= known[i] * row[j];
      inverse[k][j] = row[j];
    }
  }
}

}  // namespace

Matrix4 Matrix4::Inverse() const {
  Matrix4 result;
  if (m[3] != std::array<float, 4>{0, 0, 0, 1}) {
    double all[4][4] = {};
    InvertColumns(*this, all);
    for (int row = 0; row < 4; ++row) {
      for (int column = 0; column < 4; ++column) result.m[row][column] = static_cast<float>(all[row][column]);
    }
    return result;
  }
  double turn[3][3] = {};
  InvertColumns(*this, turn);
  for (int row = 0; row < 3; ++row) {
    double moved = 0;
    for (int column = 0; column < 3; ++column) {
      result.m[row][column] = static_cast<float>(turn[row][column]);
      moved -= turn[row][column] * m[column][3];
    }
    result.m[row][3] = static_cast<float>(moved);
  }
  result.m[3][3] = 1;
  return result;
}

}  // namespace Engine
