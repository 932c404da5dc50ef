#pragma once

#include <GLES3/gl3.h>

#include <cstddef>
#include <span>

#include "desktop/drawing/BatchList.h"

namespace Desktop {

inline const void* BufferOffset(size_t bytes) {
  return reinterpret_cast<const void*>(bytes);
}

// Makes and binds a vertex array with a buffer for vertices and one for indices. Each of its vertices has this size and
// begins with a Vertex, whose members are the attributes 0 to 2.
inline GLuint MakeVertexArray(GLuint (&buffers)[2], GLsizei vertexSize) {
  GLuint vertexArray = 0;
  glGenVertexArrays(1, &vertexArray);
  glBindVertexArray(vertexArray);
  glGenBuffers(2, buffers);
  glBindBuffer(GL_ARRAY_BUFFER, buffers[0]);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[1]);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, vertexSize, BufferOffset(offsetof(Vertex, position)));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, vertexSize, BufferOffset(offsetof(Vertex, texture)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, vertexSize, BufferOffset(offsetof(Vertex, colour)));
  for (GLuint attribute = 0; attribute < 3; ++attribute) glEnableVertexAttribArray(attribute);
  return vertexArray;
}

template <class T>
void FillBuffer(GLenum target, std::span<const T> values, GLenum usage) {
  glBufferData(target, static_cast<GLsizeiptr>(values.size_bytes()), values.data(), usage);
}

}  // namespace Desktop
