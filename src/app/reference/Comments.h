#pragma once

#include <cstddef>
#include <string>

namespace Reference {

// A comment of the C++ sources as a script author reads it: without examples in C++, file names and what only C++
// needs, with the dots that scripts write.
std::string ForScripts(const std::string& comment);

// Makes a sentence of a comment whose reader doesn't see the line that it stands behind: "in seconds" becomes "In
// seconds.".
std::string Sentence(std::string comment);

// The part of a comment above `int32_t width, height;` that is about the variable at `index` of `count`. Where the
// comment can't be divided, it stays whole and says which one of them it is.
std::string PartOf(const std::string& comment, size_t index, size_t count);

}  // namespace Reference
