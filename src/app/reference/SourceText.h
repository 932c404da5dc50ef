#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace Reference {

struct Token {
  enum class Kind { Word, Number, String, Symbol, End };
  Kind kind;
  std::string_view text;  // of a string what stands between its quotes
  int line;

  bool Is(std::string_view symbol) const { return kind != Kind::String && text == symbol; }
};

// A C++ file as tokens, with its comments apart. Preprocessor lines are left out.
class SourceText {
 public:
  SourceText(std::string path, std::string text);
  SourceText(const SourceText&) = delete;
  SourceText& operator=(const SourceText&) = delete;

  const std::string& Path() const { return m_path; }
  bool Includes(std::string_view path) const { return m_includes.contains(path); }
  const std::vector<Token>& Tokens() const { return m_tokens; }  // the last one is an End
  const Token& At(size_t index) const { return m_tokens[index < m_tokens.size() ? index : m_tokens.size() - 1]; }

  // The comment that belongs to what stands on these lines: the lines directly above it, else the one behind it.
  std::string CommentOf(int firstLine, int lastLine) const;
  std::string CommentAbove(int line) const;
  std::string CommentBehind(int line) const;

  // The index behind the bracket that closes the one at `open`. Angle brackets close like all others.
  size_t Behind(size_t open) const;
  // The index of the semicolon that ends the statement around `at`.
  size_t EndOfStatement(size_t at) const;
  // The tokens of a range as C++ text.
  std::string Text(size_t from, size_t to) const;

 private:
  struct Comment {
    std::string text;
    int column;
    bool isAlone;  // nothing else stands on its line
  };

  void Read();
  size_t ReadComment(size_t at, int& line, int column, bool isAlone);
  size_t ReadString(size_t at, int& line);
  size_t SkipDirective(size_t at, int& line);

  std::string m_path, m_text;
  std::vector<Token> m_tokens;
  std::set<std::string, std::less<>> m_includes;
  std::map<int, Comment> m_comments;  // by line
  std::map<int, int> m_columns;       // of the first token on a line
};

}  // namespace Reference
