/*
 * Splits C++ text into tokens in one pass and answers questions about them afterwards. The
 * constructor runs Read, which hands directives, comments and strings to helpers; a helper returns
 * the position to go on from and counts the newlines it swallows. Line comments and the column of
 * a line's first token go into maps by line, which CommentOf brings together. Token texts are
 * views into m_text, so that string must stay unchanged.
 */
#include "app/reference/SourceText.h"

#include <utility>

namespace Reference {
namespace {

bool IsWordCharacter(char character) {
  return (character >= 'a' && character <= 'z') || (character >= 'A' && character <= 'Z') ||
         (character >= '0' && character <= '9') || character == '_' || (character & 0x80);
}

bool IsDigit(char character) {
  return character >= '0' && character <= '9';
}

// "<=>" stands before "<=", which would otherwise match first and leave a ">" behind. "->" has to
// be one token, or its ">" would close an angle bracket in Behind.
size_t SymbolLength(std::string_view rest) {
  // ">>" stays two tokens, since it mostly closes two template argument lists.
  for (std::string_view symbol : {"...", "<=>", "::", "->", "<=", ">=", "<<", "==", "&&", "||"}) {
    if (rest.starts_with(symbol)) return symbol.size();
  }
  return 1;
}

bool IsOpening(const Token& token) {
  return token.Is("(") || token.Is("[") || token.Is("{");
}
bool IsClosing(const Token& token) {
  return token.Is(")") || token.Is("]") || token.Is("}");
}

}  // namespace

SourceText::SourceText(std::string path, std::string text) : m_path(std::move(path)), m_text(std::move(text)) {
  Read();
}

void SourceText::Read() {
  int line = 1;
  size_t lineStart = 0;
  bool isFirst = true;  // on its line
  const auto add = [&](Token::Kind kind, size_t from, size_t to) {
    if (isFirst) m_columns.emplace(line, static_cast<int>(from - lineStart));
    isFirst = false;
    m_tokens.push_back({kind, std::string_view(m_text).substr(from, to - from), line});
  };
  for (size_t at = 0; at < m_text.size();) {
    const char character = m_text[at];
    const std::string_view rest = std::string_view(m_text).substr(at);
    if (character == '\n') {
      ++line;
      lineStart = ++at;
      isFirst = true;
    } else if (character == ' ' || character == '\t' || character == '\r') {
      ++at;
    } else if (character == '#' && isFirst) {
      at = SkipDirective(at, line);
    } else if (rest.starts_with("//") || rest.starts_with("/*")) {
      // isFirst stays as it is, so code that follows a block comment still counts as the first on
      // its line.
      at = ReadComment(at, line, static_cast<int>(at - lineStart), isFirst);
    } else if (character == '"' || rest.starts_with("R\"")) {
      if (isFirst) m_columns.emplace(line, static_cast<int>(at - lineStart));
      isFirst = false;
      at = ReadString(at, line);
    } else if (character == '\'') {
      // A backslash takes the next character along, so an escaped quote doesn't end the literal.
      // The quotes stay in the token's text, which keeps '{' from passing for an opening bracket.
      size_t end = at + 1;
      while (end < m_text.size() && m_text[end] != '\'') end += m_text[end] == '\\' ? 2 : 1;
      add(Token::Kind::Number, at, end + 1);
      at = end + 1;
    } else if (IsWordCharacter(character)) {
      size_t end = at + 1;
      const bool isNumber = IsDigit(character);
      while (end < m_text.size() &&
             (IsWordCharacter(m_text[end]) || (isNumber && (m_text[end] == '.' || m_text[end] == '\'')))) {
        ++end;
      }
      add(isNumber ? Token::Kind::Number : Token::Kind::Word, at, end);
      at = end;
    } else {
      const size_t length = SymbolLength(rest);
      add(Token::Kind::Symbol, at, at + length);
      at += length;
    }
  }
  m_tokens.push_back({Token::Kind::End, {}, line});
}

size_t SourceText::SkipDirective(size_t at, int& line) {
  constexpr std::string_view include = "#include \"";
  if (std::string_view(m_text).substr(at).starts_with(include)) {
    const size_t from = at + include.size();
    m_includes.insert(m_text.substr(from, m_text.find('"', from) - from));
  }
  // A backslash before the newline joins the next line to the directive. That newline is counted
  // here; the one that ends the directive is left for Read.
  for (; at < m_text.size() && m_text[at] != '\n'; ++at) {
    if (m_text[at] != '\\' || m_text[at + 1] != '\n') continue;
    ++at;
    ++line;
  }
  return at;
}

size_t SourceText::ReadComment(size_t at, int& line, int column, bool isAlone) {
  const bool isBlock = m_text[at + 1] == '*';
  const size_t end = std::min(m_text.find(isBlock ? "*/" : "\n", at), m_text.size());
  if (!isBlock) {
    std::string_view text = std::string_view(m_text).substr(at + 2, end - at - 2);
    if (text.starts_with(' ')) text.remove_prefix(1);  // further ones indent an example
    while (!text.empty() && (text.back() == ' ' || text.back() == '\r')) text.remove_suffix(1);
    m_comments[line] = {std::string(text), column, isAlone};
    return end;
  }
  for (size_t i = at; i < end; ++i) line += m_text[i] == '\n';
  return end + 2;
}

size_t SourceText::ReadString(size_t at, int& line) {
  size_t from = at + 1, end;
  size_t closing = 1;
  if (m_text[at] == 'R') {
    const size_t bracket = m_text.find('(', at);
    // For R"ab(text)ab" at 0 the bracket is at 4, so the delimiter is the 2 characters from 2 on
    // and the string ends at )ab". The text spans 5 to 9, and reading goes on at 9 + 4 = 13.
    const std::string last = ")" + m_text.substr(at + 2, bracket - at - 2) + "\"";
    from = bracket + 1;
    end = m_text.find(last, from);
    closing = last.size();
  } else {
    end = from;
    while (end < m_text.size() && m_text[end] != '"') end += m_text[end] == '\\' ? 2 : 1;
  }
  end = std::min(end, m_text.size());
  // Added before the newlines are counted, so that the token gets the line on which the string
  // begins.
  m_tokens.push_back({Token::Kind::String, std::string_view(m_text).substr(from, end - from), line});
  for (size_t i = from; i < end; ++i) line += m_text[i] == '\n';
  return end + closing;
}

std::string SourceText::CommentAbove(int line) const {
  const auto column = m_columns.find(line);
  if (column == m_columns.end()) return {};
  std::string text;
  for (auto comment = m_comments.find(line - 1); comment != m_comments.end(); comment = m_comments.find(--line - 1)) {
    // What a row of dashes opens is a section, not a declaration.
    if (!comment->second.isAlone || comment->second.column != column->second || comment->second.text.starts_with("--"))
      break;
    text = comment->second.text + (text.empty() ? "" : "\n") + text;
  }
  return text;
}

std::string SourceText::CommentBehind(int line) const {
  auto comment = m_comments.find(line);
  if (comment == m_comments.end() || comment->second.isAlone) return {};
  const int column = comment->second.column;
  std::string text = comment->second.text;
  while ((comment = m_comments.find(++line)) != m_comments.end() && comment->second.isAlone &&
         comment->second.column == column) {
    text += "\n" + comment->second.text;
  }
  return text;
}

std::string SourceText::CommentOf(int firstLine, int lastLine) const {
  std::string text = CommentAbove(firstLine);
  if (text.empty()) text = CommentBehind(lastLine);
  return text.empty() ? CommentBehind(firstLine) : text;
}

// For round, square and curly brackets one depth counts all three kinds. From a "<" only angle
// brackets count, and other brackets are jumped over whole, so a ">" inside them closes nothing.
// In f<g<int>>(x) the depth goes 1, 2, 1, 0 and the result is the index of "(". Without a closing
// bracket the result is the End token.
size_t SourceText::Behind(size_t open) const {
  const bool isAngle = At(open).Is("<");
  int depth = 0;
  for (size_t i = open; i < m_tokens.size(); ++i) {
    const Token& token = m_tokens[i];
    if (isAngle && IsOpening(token)) {
      i = Behind(i) - 1;
    } else if (isAngle ? token.Is("<") : IsOpening(token)) {
      ++depth;
    } else if (isAngle ? token.Is(">") : IsClosing(token)) {
      if (--depth == 0) return i + 1;
    } else if (isAngle && (token.Is(";") || IsClosing(token))) {
      return open + 1;  // a comparison
    }
  }
  return m_tokens.size() - 1;
}

// Jumps over brackets, so semicolons in a body or a for loop don't count. From a function
// definition it runs on to the next semicolon outside of brackets, or to the End token.
size_t SourceText::EndOfStatement(size_t at) const {
  while (at + 1 < m_tokens.size() && !m_tokens[at].Is(";")) at = IsOpening(m_tokens[at]) ? Behind(at) : at + 1;
  return at;
}

std::string SourceText::Text(size_t from, size_t to) const {
  std::string text;
  for (size_t i = from; i < to; ++i) {
    const Token& token = At(i);
    const bool isSpaced = !text.empty() && token.kind != Token::Kind::Symbol &&
                          (IsWordCharacter(text.back()) || text.back() == ',' || text.back() == '>');
    if (isSpaced) text += ' ';
    text += token.kind == Token::Kind::String ? '"' + std::string(token.text) + '"' : std::string(token.text);
  }
  return text;
}

}  // namespace Reference
