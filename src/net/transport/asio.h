#pragma once

// For source files alone: Asio is heavy. It comes without Boost.
#ifdef __SANITIZE_THREAD__
#define ASIO_DISABLE_FENCED_BLOCK  // the sanitizer knows no fences; the locks around them do the same
#endif

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/post.hpp>
#include <asio/steady_timer.hpp>
